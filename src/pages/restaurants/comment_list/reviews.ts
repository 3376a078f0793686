import { reactive, ref, watch } from 'vue'
import type { Id } from '@/api/restaurant'
import {
  addReview,
  getRestaurantReviewList,
  getRestaurantReviewReplay,
  getReviewTranslate,
  reviewLike,
  type ReviewFilter,
  type ReviewRecord,
  type ReviewReply,
} from '@/api/restaurantReview'
import { detectAppLanguage } from '@/locale/language'
import { t } from '@/locale/translator'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { showToast } from '@/utils/screen/dialogs'
import { usePagedList } from '@/utils/load/pagedList'
import { useSubmit } from '@/utils/form/submit'
import { wait } from '@/utils/screen/wait'
import { isSameLanguage, type Reading } from './reviewText'
import { RefusedError } from '@/utils/server/errors'

const PAGE_SIZE = 20
const LIKE_INTERVAL_MS = 500

/** Loads the reviews of a restaurant and handles the actions on them. State is stored by review id, because rows can be replaced. */
export function useReviews(rid: Id) {
  const reader = detectAppLanguage()
  const filter = ref<ReviewFilter>('all')
  const list = usePagedList((page, signal) => getRestaurantReviewList(rid, filter.value, page, PAGE_SIZE, signal), {
    limit: PAGE_SIZE,
    key: ({ id }) => id,
    immediate: rid !== '',
    refetchOnShow: true,
  })
  const readings = reactive(new Map<Id, Reading>())
  const replies = reactive(new Map<Id, ReviewReply[]>())
  /** The review whose replies and reply form are open. */
  const open = ref<Id>()
  // close the reply form if its review is no longer in the list
  watch(
    () => list.items,
    reviews => reviews.some(({ id }) => id === open.value) || (open.value = undefined),
  )
  /** Reviews whose like request is pending. */
  const liking = new Set<Id>()

  const { submit: translate } = useSubmit(async (review: ReviewRecord) => {
    if (!isSameLanguage(review.targetLang, reader)) {
      const { data } = await getReviewTranslate(review.rid, review.id, reader, false, false)
      if (!data.comment.target) throw new RefusedError(t('ugc.translationFailed'))
      list.change(review, data)
    }
    readings.set(review.id, 'translation')
  })

  async function loadReplies({ rid, id, hasReply, hasFollowup }: ReviewRecord) {
    try {
      const { data } = await getRestaurantReviewReplay(rid, id, hasReply, hasFollowup)
      replies.set(id, data)
    } catch (error) {
      console.warn('[Reviews] No replies:', error)
    }
  }

  async function reply(review: ReviewRecord, content: string) {
    await addReview({ rid: review.rid, content, type: 2, parentId: review.id })
    showToast({ text: t('commons.success'), icon: 'success' })
    list.change(review, { comments: (review.comments ?? 0) + 1 })
    void loadReplies({ ...review, hasReply: true })
  }

  return reactive({
    reader,
    filter,
    list,
    readings,
    replies,
    open,
    translate,
    reply,
    choose(wanted: ReviewFilter) {
      if (wanted === filter.value) return
      filter.value = wanted
      open.value = undefined
      void list.clearAndRefetch()
    },
    toggleReplies(review: ReviewRecord) {
      open.value = open.value === review.id ? undefined : review.id
      if (open.value && !replies.has(review.id)) void loadReplies(review)
    },
    /** Every tap adds a like, except the second one of a double tap. */
    async like({ id }: ReviewRecord) {
      if (liking.has(id)) return
      liking.add(id)
      const pause = wait(LIKE_INTERVAL_MS)
      const isCounted = await reviewLike({ commentId: id, like: true }).then(
        ({ data }) => data,
        () => false,
      )
      const review = list.items.find(row => row.id === id)
      if (isCounted && review) list.change(review, { likes: (review.likes ?? 0) + 1 })
      if (isCounted) void maybePromptReview('like')
      await pause
      liking.delete(id)
    },
  })
}

export type Reviews = ReturnType<typeof useReviews>
