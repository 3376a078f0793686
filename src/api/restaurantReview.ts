import { id, list, moment, number, or, page as pageOf, record, text, type Id, type Read } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { textPair } from './restaurant'

/** A review's text, the language that it was written in, and that of its translation. */
const translation = record({ comment: textPair }, { language: text, targetLang: text })

/** Handed back as it came, whatever the server means by it. */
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

/** There is no average of no reviews. */
const statistics = record(
  { totalReviews: or(number, 0), positiveReviews: or(number, 0), negativeReviews: or(number, 0) },
  { overallScore: number, /** Percent. */ goodReviewRate: number },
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

/** The answer to a review. */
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

/** Answers with the id that a review's photos are then sent with. */
export const addReview = (body: NewReview | NewReply) => backend.post('restaurant/review/add', body, { read: or(id, null), onLostResponse: 'unknown' })

export const getRestaurantReviewReplay = (rid: Id, reviewId: Id, hasReply: boolean | Id = '', hasFollowup: boolean | Id = '') =>
  backend.get('restaurant/review/replay/list', { rid, reviewId, hasReply, hasFollowup }, { read: list(reply) })

export const uploadReviewPhoto = (reviewId: Id, photo: File, options: UploadOptions) =>
  backend.uploadFile('restaurant/review/upload/images', photo, { rid: reviewId, type: 'comment' }, { ...options, onLostResponse: 'unknown' })

/** Truthy when the like was counted. */
export const reviewLike = (body: { commentId: Id; like: true }) => backend.post('restaurant/review/like', body, { onLostResponse: 'repeatable' })
