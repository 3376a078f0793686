import { id, list, moment, number, or, page as pageOf, record, text, type Id, type Read } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { RefusedError } from '@/utils/server/errors'
import { textPair } from './restaurant'
import { uploadWithCountCheck } from './uploadWithCountCheck'

/** A review's text, its language and the language of the translation. */
const translation = record({ comment: textPair }, { language: text, targetLang: text })

/** Passed back to the server unchanged. */
const mark = (value: unknown) => (typeof value === 'boolean' ? value : id(value))

const review = record(
  { id, rid: id, comment: textPair, pics: list(text) },
  {
    nickname: text,
    avatar: text,
    /** 1 to 5 stars. */
    score: number,
    language: text,
    targetLang: text,
    createTime: moment,
    merchantReplyContent: text,
    likes: number,
    /** Number of replies. */
    comments: number,
    hasReply: mark,
    hasFollowup: mark,
  },
)
export type ReviewRecord = Read<typeof review>

const reply = record({ comment: textPair }, { nickname: text, avatar: text })
export type ReviewReply = Read<typeof reply>

/** The average is missing if there are no reviews. */
const statistics = record(
  { totalReviews: or(number, 0), positiveReviews: or(number, 0), negativeReviews: or(number, 0) },
  { overallScore: number, /** In percent. */ goodReviewRate: number },
)

export type ReviewFilter = 'all' | 'positive' | 'negative'

export interface NewReview {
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

/** A reply to a review. */
export interface NewReply {
  rid: Id
  content: string
  type: 2
  parentId: Id
}

export const getRestaurantReviewList = (rid: Id, filterType: ReviewFilter, page: number, limit: number, signal?: AbortSignal) =>
  backend.get('restaurant/review/list', { rid, filterType, page, limit }, { read: pageOf(review), signal })

export const getRestaurantReviewStatistic = (rid: Id, signal?: AbortSignal) => backend.get('restaurant/review/stats', { rid, type: 1 }, { read: statistics, signal })

export const getReviewTranslate = (rid: Id, reviewId: Id, language: string, isReply: boolean, isFollowup: boolean) =>
  backend.get('restaurant/review/translate', { rid, reviewId, language, isReply, isFollowup }, { read: translation })

export const getRestaurantReviewReplay = (rid: Id, reviewId: Id, hasReply: boolean | Id = '', hasFollowup: boolean | Id = '') =>
  backend.get('restaurant/review/replay/list', { rid, reviewId, hasReply, hasFollowup }, { read: list(reply) })

const newestReviews = async (rid: Id) => (await getRestaurantReviewList(rid, 'all', 1, 20)).data.list

/** Looks for a new review in the restaurant's latest ones. */
const findReview = ({ rid, content }: NewReview) =>
  findNewRow(
    () => newestReviews(rid),
    ({ comment }) => comment.source === content,
    ({ id }) => ({ code: 200, data: id }),
  )

/** Replies have no ids, so a new one is detected by counting the replies with the same text. */
const findReply =
  ({ rid, parentId, content }: NewReply) =>
  async () => {
    const count = async () => (await getRestaurantReviewReplay(rid, parentId, true)).data.filter(({ comment }) => comment.source === content).length
    const before = await count()
    return async () => (await count()) > before && { code: 200, data: null }
  }

/** Returns the id for uploading the review's photos. */
export const addReview = (body: NewReview | NewReply) =>
  backend.post('restaurant/review/add', body, { read: or(id, null), onLostResponse: body.type === 2 ? findReply(body) : findReview(body) })

export const uploadReviewPhoto = (review: { rid: Id; id: Id }, photo: File, options: UploadOptions) =>
  uploadWithCountCheck(
    `review ${review.id}`,
    async () => {
      const listed = (await newestReviews(review.rid)).find(({ id }) => String(id) === String(review.id))
      if (!listed) throw new RefusedError('The review is not listed')
      return listed.pics.length
    },
    onLostResponse => backend.uploadFile('restaurant/review/upload/images', photo, { rid: review.id, type: 'comment' }, { ...options, onLostResponse }),
  )

/** Returns a truthy value if the like was counted. Users can like a review several times. */
export const reviewLike = (body: { commentId: Id; like: true }) => backend.post('restaurant/review/like', body, { onLostResponse: 'repeatable' })
