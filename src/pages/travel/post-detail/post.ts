import { onScopeDispose, watch } from 'vue'
import { fetchPostDetail, likePost, type TravelPost } from '@/api/posts'
import { t, translator } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { useLoad } from '@/utils/load/load'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError, isAborted } from '@/utils/server/errors'
import { toLogin } from '@/utils/server/session'
import { formatDay, formatTime } from '@/utils/text/time'

const WEEK_MS = 7 * 86_400_000

/** Returns a relative time such as "5 days ago" for a week, then the date. Times in the future count as now. */
export function formatPostTime(time?: number) {
  if (!time) return ''
  return getServerTime() - time < WEEK_MS
    ? formatTime(Math.min(time, getServerTime()), translator.locale, 'relative')
    : formatDay(time)
}

type Likes = Pick<TravelPost, 'isLiked' | 'likeCount'>

/** Returns the likes of a post after the user has liked it, or has removed their like. */
const applyLike = (current: Likes, isLiked: boolean): Likes => ({
  isLiked,
  likeCount: Math.max(0, current.likeCount + Number(isLiked) - Number(current.isLiked)),
})

/**
 * Loads a post. Emits the event "travel-post-updated" when its likes or comment count change and when the page closes,
 * so that lists update it too.
 */
export function usePost(id: string) {
  const store = useAppStore()
  const loadedPost = useLoad(
    async signal => {
      if (!id) throw new RefusedError(t('postDetail.postNotExists'))
      return fetchPostDetail(id, signal)
    },
    { refetchWhenStale: true },
  )
  // reload when the user signs in or out, because `isLiked` depends on the user
  watch(
    () => store.uid,
    () => loadedPost.refetchInBackground(),
  )

  function emitPostUpdate() {
    if (!loadedPost.data) return
    const { likeCount, commentCount, isLiked, viewCount, media } = loadedPost.data
    emitEvent('travel-post-updated', {
      id: loadedPost.data.id,
      likeCount,
      commentCount,
      isLiked,
      viewCount,
      mainMedia: media[0],
    })
  }
  onScopeDispose(emitPostUpdate)

  const likes = useOptimisticValues<boolean>(async (_, isLiked) => {
    let { data } = await likePost(id, isLiked)
    // the endpoint toggles the like: if it was changed on another device, it has to be toggled again
    if (data.liked === !isLiked) ({ data } = await likePost(id, isLiked))
    if (data.likeCount !== undefined)
      loadedPost.change(applyLike({ isLiked, likeCount: data.likeCount }, loadedPost.data!.isLiked))
  })

  async function toggleLike() {
    if (!store.isLogin) return toLogin()
    const wasLiked = loadedPost.data!.isLiked
    loadedPost.change(applyLike(loadedPost.data!, !wasLiked))
    try {
      await likes.set(id, !wasLiked, wasLiked)
      emitPostUpdate()
    } catch (error) {
      loadedPost.change(applyLike(loadedPost.data!, likes.get(id, wasLiked)))
      if (!isAborted(error)) showError(error)
    }
  }

  return {
    loadedPost,
    toggleLike,
    changeCommentCount(change: 1 | -1) {
      loadedPost.change({ commentCount: Math.max(0, loadedPost.data!.commentCount + change) })
      emitPostUpdate()
    },
  }
}
