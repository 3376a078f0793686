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

const WEEK = 7 * 86_400_000

/** "5 days ago" for a week, then the day itself. What another clock puts into the future was just now. */
export function postedAgo(time?: number) {
  if (!time) return ''
  return getServerTime() - time < WEEK ? formatTime(Math.min(time, getServerTime()), translator.locale, 'relative') : formatDay(time)
}

type Likes = Pick<TravelPost, 'isLiked' | 'likeCount'>

/** The same likes with or without the user's own. */
const turned = ({ isLiked, likeCount }: Likes, wanted: boolean): Likes => ({ isLiked: wanted, likeCount: Math.max(0, likeCount + Number(wanted) - Number(isLiked)) })

/** A post that is read, liked and talked about. Lists that show it hear of each change. */
export function usePost(id: string) {
  const store = useAppStore()
  const loaded = useLoad(async signal => {
    if (!id) throw new RefusedError(t('postDetail.postNotExists'))
    return fetchPostDetail(id, signal)
  })
  // the heart is the reader's own
  watch(
    () => store.uid,
    () => loaded.refetchInBackground(),
  )

  function announce() {
    if (!loaded.data) return
    const { likeCount, commentCount, isLiked, viewCount, media } = loaded.data
    emitEvent('travel-post-updated', { id: loaded.data.id, likeCount, commentCount, isLiked, viewCount, mainMedia: media[0] })
  }
  onScopeDispose(announce)

  const likes = useOptimisticValues<boolean>(async (_, wish) => {
    let { data } = await likePost(id, wish)
    // a call only turns the like over, and another phone may have done that before
    if (data.liked === !wish) ({ data } = await likePost(id, wish))
    if (data.likeCount !== undefined) loaded.change(turned({ isLiked: wish, likeCount: data.likeCount }, loaded.data!.isLiked))
  })

  async function toggleLike() {
    if (!store.isLogin) return toLogin()
    const before = loaded.data!.isLiked
    loaded.change(turned(loaded.data!, !before))
    try {
      await likes.set(id, !before, before)
      announce()
    } catch (failure) {
      loaded.change(turned(loaded.data!, likes.get(id, before)))
      if (!isAborted(failure)) showError(failure)
    }
  }

  return {
    loaded,
    toggleLike,
    /** One comment more, or one less. */
    countComment(change: 1 | -1) {
      loaded.change({ commentCount: Math.max(0, loaded.data!.commentCount + change) })
      announce()
    },
  }
}
