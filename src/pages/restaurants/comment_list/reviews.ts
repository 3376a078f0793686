import { reactive, ref, watch } from 'vue'
import type { Id } from '@/api/restaurant'
import {
  addReview,
  getRestaurantReviewList,
  getRestaurantReviewReplay,
  getReviewTranslate,
  reviewLike,
  type RestaurantReviewFilter,
  type RestaurantReview,
  type RestaurantReviewReply,
} from '@/api/restaurantReview'
import { detectAppLanguage } from '@/locale/language'
import { t } from '@/locale/translator'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { showToast } from '@/utils/screen/dialogs'
import { usePagedList } from '@/utils/load/pagedList'
import { wait } from '@/utils/screen/wait'
import { isSameLanguage, type ReviewTextVersion } from './reviewText'
import { RefusedError } from '@/utils/server/errors'

const PAGE_SIZE = 20
/** A second tap on "like" within this time is ignored as part of a double tap. */
const DOUBLE_TAP_MS = 500

/** The reviews of a restaurant: the list, its filter, and the translation, likes and replies of each review. */
export function useReviews(rid: Id) {
  const userLanguage = detectAppLanguage()
  const filter = ref<RestaurantReviewFilter>('all')
  /** Translations that the user has requested, by review id. The list does not contain them when it is reloaded. */
  const translations = new Map<Id, Partial<RestaurantReview>>()
  async function loadPage(page: number, signal: AbortSignal) {
    const { data } = await getRestaurantReviewList(rid, filter.value, page, PAGE_SIZE, signal)
    return { data: { ...data, list: data.list.map(review => ({ ...review, ...translations.get(review.id) })) } }
  }
  const list = usePagedList(loadPage, {
    limit: PAGE_SIZE,
    key: ({ id }) => id,
    immediate: rid !== '',
    refetchOnShow: true,
  })
  // by review id, because a refetch replaces the review records
  const selectedVersions = reactive(new Map<Id, ReviewTextVersion>())
  const replies = reactive(new Map<Id, RestaurantReviewReply[]>())
  /** The id of the review whose reply form is open. Loaded replies stay visible when it is closed. */
  const openReviewId = ref<Id>()
  // close the reply form if its review is no longer in the list
  watch(
    () => list.items,
    reviews => reviews.some(({ id }) => id === openReviewId.value) || (openReviewId.value = undefined),
  )
  /** Ids of the reviews whose last like is still being sent, or is younger than `DOUBLE_TAP_MS`. */
  const pendingLikes = new Set<Id>()

  async function translate(review: RestaurantReview) {
    if (!isSameLanguage(review.targetLang, userLanguage)) {
      const { data } = await getReviewTranslate(review.rid, review.id, userLanguage, false, false)
      if (!data.comment.target) throw new RefusedError(t('ugc.translationFailed'))
      translations.set(review.id, data)
      list.change(review, data)
    }
    selectedVersions.set(review.id, 'translation')
  }

  async function loadReplies({ rid, id, hasReply, hasFollowup }: RestaurantReview) {
    try {
      const { data } = await getRestaurantReviewReplay(rid, id, hasReply, hasFollowup)
      replies.set(id, data)
    } catch (error) {
      console.warn('[Reviews] No replies:', error)
    }
  }

  async function reply(review: RestaurantReview, content: string) {
    await addReview({ rid: review.rid, content, type: 2, parentId: review.id })
    showToast({ text: t('commons.success'), icon: 'success' })
    list.change(review, { comments: (review.comments ?? 0) + 1 })
    void loadReplies({ ...review, hasReply: true })
  }

  return reactive({
    userLanguage,
    filter,
    list,
    selectedVersions,
    replies,
    openReviewId,
    translate,
    reply,
    selectFilter(newFilter: RestaurantReviewFilter) {
      if (newFilter === filter.value) return
      filter.value = newFilter
      openReviewId.value = undefined
      void list.clearAndRefetch()
    },
    toggleReplies(review: RestaurantReview) {
      openReviewId.value = openReviewId.value === review.id ? undefined : review.id
      if (openReviewId.value && !replies.has(review.id)) void loadReplies(review)
    },
    /**
     * Adds a like. Users may like a review several times, but taps are ignored while the last like is being sent, and
     * for at least `DOUBLE_TAP_MS`.
     */
    async like({ id }: RestaurantReview) {
      if (pendingLikes.has(id)) return
      pendingLikes.add(id)
      const doubleTapEnd = wait(DOUBLE_TAP_MS)
      const isCounted = await reviewLike({ commentId: id, like: true }).then(
        ({ data }) => data,
        () => false,
      )
      const review = list.items.find(item => item.id === id)
      if (isCounted && review) list.change(review, { likes: (review.likes ?? 0) + 1 })
      if (isCounted) void maybePromptReview('like')
      await doubleTapEnd
      pendingLikes.delete(id)
    },
  })
}

/** What `useReviews` returns: the list of reviews with its state and actions. */
export type Reviews = ReturnType<typeof useReviews>
