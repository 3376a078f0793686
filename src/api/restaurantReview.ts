import {
  id,
  list,
  rawTime,
  number,
  withDefault,
  page as pageOf,
  record,
  text,
  type Id,
  type Infer,
} from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { RefusedError } from '@/utils/server/errors'
import { translatedTextSchema } from './restaurant'
import { uploadWithCountCheck } from './uploadWithCountCheck'

/** A review's text with its translation, and the languages of both. */
const translationSchema = record({ comment: translatedTextSchema }, { language: text, targetLang: text })

/** Reads `hasReply` and `hasFollowup`, which are sent back to the server unchanged. */
const opaqueValueSchema = (value: unknown) => (typeof value === 'boolean' ? value : id(value))

const reviewSchema = record(
  { id, rid: id, comment: translatedTextSchema, pics: list(text) },
  {
    nickname: text,
    avatar: text,
    /** 1 to 5 stars. */
    score: number,
    language: text,
    targetLang: text,
    createTime: rawTime,
    merchantReplyContent: text,
    likes: number,
    /** Number of replies. */
    comments: number,
    hasReply: opaqueValueSchema,
    hasFollowup: opaqueValueSchema,
  },
)
export type RestaurantReview = Infer<typeof reviewSchema>

const replySchema = record({ comment: translatedTextSchema }, { nickname: text, avatar: text })
export type RestaurantReviewReply = Infer<typeof replySchema>

/** The average rating of a restaurant, which may be missing if there are no reviews, and the number of reviews. */
const statisticsSchema = record(
  {
    totalReviews: withDefault(number, 0),
    positiveReviews: withDefault(number, 0),
    negativeReviews: withDefault(number, 0),
  },
  { overallScore: number, /** Share of good reviews in percent. */ goodReviewRate: number },
)

export type RestaurantReviewFilter = 'all' | 'positive' | 'negative'

/** A review as it is sent. The server expects the last three fields with these values. */
export interface NewRestaurantReview {
  rid: Id
  score: number
  foodScore: number
  serviceScore: number
  environmentScore: number
  content: string
  avgPrice: number | ''
  type: 0
  parentId: null
  recommend: null
}

/** A reply to a review as it is sent: `parentId` is the review. */
export interface NewRestaurantReviewReply {
  rid: Id
  content: string
  type: 2
  parentId: Id
}

export const getRestaurantReviewList = (
  rid: Id,
  filterType: RestaurantReviewFilter,
  page: number,
  limit: number,
  signal?: AbortSignal,
) => backend.get('restaurant/review/list', { rid, filterType, page, limit }, { schema: pageOf(reviewSchema), signal })

/** Returns a restaurant's average rating and number of reviews. */
export const getRestaurantReviewStatistic = (rid: Id, signal?: AbortSignal) =>
  backend.get('restaurant/review/stats', { rid, type: 1 }, { schema: statisticsSchema, signal })

/** Translates a review into the given language. `isReply` and `isFollowup` are always false. */
export const getReviewTranslate = (rid: Id, reviewId: Id, language: string, isReply: boolean, isFollowup: boolean) =>
  backend.get(
    'restaurant/review/translate',
    { rid, reviewId, language, isReply, isFollowup },
    { schema: translationSchema },
  )

/** Returns the replies to a review. */
export const getRestaurantReviewReplay = (
  rid: Id,
  reviewId: Id,
  hasReply: boolean | Id = '',
  hasFollowup: boolean | Id = '',
) =>
  backend.get('restaurant/review/replay/list', { rid, reviewId, hasReply, hasFollowup }, { schema: list(replySchema) })

const fetchNewestReviews = async (rid: Id) => (await getRestaurantReviewList(rid, 'all', 1, 20)).data.list

/** For a lost response: looks for the review among the restaurant's newest ones. */
const findNewReview = ({ rid, content }: NewRestaurantReview) =>
  findNewRow(
    () => fetchNewestReviews(rid),
    ({ comment }) => comment.source === content,
    ({ id }) => ({ code: 200, data: id }),
  )

/** For a lost response: replies have no ids, so it counts the replies with the same text before and after. */
const findNewReply =
  ({ rid, parentId, content }: NewRestaurantReviewReply) =>
  async () => {
    const count = async () =>
      (await getRestaurantReviewReplay(rid, parentId, true)).data.filter(({ comment }) => comment.source === content)
        .length
    const previousCount = await count()
    return async () => (await count()) > previousCount && { code: 200, data: null }
  }

/** Sends a review or a reply. Returns the id of a review, with which its photos are uploaded. */
export const addReview = (body: NewRestaurantReview | NewRestaurantReviewReply) =>
  backend.post('restaurant/review/add', body, {
    schema: withDefault(id, null),
    onLostResponse: body.type === 2 ? findNewReply(body) : findNewReview(body),
  })

/** Uploads a photo of a review that the user has just sent. */
export const uploadReviewPhoto = (review: { rid: Id; id: Id }, photo: File, options: UploadOptions) =>
  uploadWithCountCheck(
    `review ${review.id}`,
    async () => {
      const uploadedReview = (await fetchNewestReviews(review.rid)).find(({ id }) => String(id) === String(review.id))
      if (!uploadedReview) throw new RefusedError('The review is not listed')
      return uploadedReview.pics.length
    },
    onLostResponse =>
      backend.uploadFile(
        'restaurant/review/upload/images',
        photo,
        { rid: review.id, type: 'comment' },
        { ...options, onLostResponse },
      ),
  )

/**
 * Likes a review. Users may like a review several times, so a second like by accident does no harm. The response
 * contains a truthy value if the like was counted.
 */
export const reviewLike = (body: { commentId: Id; like: true }) =>
  backend.post('restaurant/review/like', body, { onLostResponse: 'repeatable' })
