import { request } from '@/utils/server/request'
import type { Id, TextPair } from './restaurant'

export interface ReviewRecord {
  id: Id
  rid: Id
  nickname?: string
  avatar?: string
  /** 1 to 5 stars. */
  score: number
  comment: TextPair
  /** Of the text as it was written. */
  language?: string
  /** Of its translation. */
  targetLang?: string
  createTime?: number | string
  pics?: string[]
  merchantReplyContent?: string
  likes?: number
  /** Number of replies. */
  comments?: number
  hasReply?: boolean
  hasFollowup?: boolean
}

export interface ReviewReply {
  nickname?: string
  avatar?: string
  comment?: TextPair
}

export interface ReviewStatistics {
  overallScore: number
  /** Percent. */
  goodReviewRate: number
  totalReviews: number
  positiveReviews: number
  negativeReviews: number
}

export type ReviewTranslation = Pick<ReviewRecord, 'comment' | 'targetLang' | 'language'>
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
  request.get<ReviewRecord[]>('restaurant/review/list', { rid, filterType, page, limit }, { signal })

export const getRestaurantReviewStatistic = (rid: Id) => request.get<ReviewStatistics>('restaurant/review/stats', { rid, type: 1 }, { quiet: true })

export const getReviewTranslate = (rid: Id, reviewId: Id, language: string, isReply: boolean, isFollowup: boolean) =>
  request.get<ReviewTranslation>('restaurant/review/translate', { rid, reviewId, language, isReply, isFollowup })

/** Answers with the id that a review's photos are then sent with. */
export const addReview = (body: NewReview | NewReply) => request.post<Id>('restaurant/review/add', body)

export const getRestaurantReviewReplay = (rid: Id, reviewId: Id, hasReply: boolean | '' = '', hasFollowup: boolean | '' = '') =>
  request.get<ReviewReply[]>('restaurant/review/replay/list', { rid, reviewId, hasReply, hasFollowup })

/** Truthy when the like was counted. */
export const reviewLike = (body: { commentId: Id; like: true }) => request.post('restaurant/review/like', body)
