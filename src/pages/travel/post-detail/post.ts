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
export function postedAgo(time?: number) {
  if (!time) return ''
  return getServerTime() - time < WEEK_MS ? formatTime(Math.min(time, getServerTime()), translator.locale, 'relative') : formatDay(time)
}

type Likes = Pick<TravelPost, 'isLiked' | 'likeCount'>

/** Returns the likes with the user's own like added or removed. */
const applyLike = ({ isLiked, likeCount }: Likes, wanted: boolean): Likes => ({ isLiked: wanted, likeCount: Math.max(0, likeCount + Number(wanted) - Number(isLiked)) })

/** Loads a post with its likes and comment count. Lists that show the post are updated on each change. */
export function usePost(id: string) {
  const store = useAppStore()
  const loaded = useLoad(async signal => {
    if (!id) throw new RefusedError(t('postDetail.postNotExists'))
    return fetchPostDetail(id, signal)
  })
  // `isLiked` depends on the user
  watch(
    () => store.uid,
    () => loaded.refetchInBackground(),
  )

  function emitPostUpdate() {
    if (!loaded.data) return
    const { likeCount, commentCount, isLiked, viewCount, media } = loaded.data
    emitEvent('travel-post-updated', { id: loaded.data.id, likeCount, commentCount, isLiked, viewCount, mainMedia: media[0] })
  }
  onScopeDispose(emitPostUpdate)

  const likes = useOptimisticValues<boolean>(async (_, wish) => {
    let { data } = await likePost(id, wish)
    // the endpoint toggles the like, which may have changed on another device
    if (data.liked === !wish) ({ data } = await likePost(id, wish))
    if (data.likeCount !== undefined) loaded.change(applyLike({ isLiked: wish, likeCount: data.likeCount }, loaded.data!.isLiked))
  })

  async function toggleLike() {
    if (!store.isLogin) return toLogin()
    const wasLiked = loaded.data!.isLiked
    loaded.change(applyLike(loaded.data!, !wasLiked))
    try {
      await likes.set(id, !wasLiked, wasLiked)
      emitPostUpdate()
    } catch (error) {
      loaded.change(applyLike(loaded.data!, likes.get(id, wasLiked)))
      if (!isAborted(error)) showError(error)
    }
  }

  return {
    loaded,
    toggleLike,
    countComment(change: 1 | -1) {
      loaded.change({ commentCount: Math.max(0, loaded.data!.commentCount + change) })
      emitPostUpdate()
    },
  }
}
