import { id, list, number, withDefault, page, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** Promoters invite users to the app and earn a commission on their orders. These are their earnings. */
const earningsSchema = record(
  {},
  {
    /** Commission that has not been paid out yet. */
    commissionCount: text,
    /** Yesterday's earnings. */
    lastDayCount: text,
    /** Commission that has been paid out. */
    extractCount: text,
    currency: text,
  },
)

/** Returns the user's earnings as a promoter. */
export const getSpreadInfo = (signal?: AbortSignal) =>
  backend.get('promoter/summary', undefined, { schema: earningsSchema, signal })

const payoutSchema = record(
  { extractPrice: withDefault(text, '') },
  {
    /** -1 rejected, 0 pending, 1 paid out. */
    status: number,
    createTime: text,
    currency: text,
  },
)

/** Returns the user's payout requests by month. */
export const getRecordApi = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/payouts', query, {
    schema: page(record({ date: withDefault(text, ''), list: list(payoutSchema) })),
    signal,
  })

const commissionSchema = record(
  { title: withDefault(text, ''), price: withDefault(text, '') },
  {
    /** 1 for income; any other value for payouts and transfers to the user's balance. */
    type: number,
    updateTime: text,
    currency: text,
  },
)

/** Returns how the user's commission has changed, by month: income, payouts and transfers to their balance. */
export const getCommissionInfo = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/commissions', query, {
    schema: page(record({ date: withDefault(text, ''), list: list(commissionSchema) })),
    signal,
  })

/**
 * How many users a promoter has referred. `total` are those invited by the promoter, `totalLevel` those invited by
 * these users, and `count` is the sum.
 */
const referralCountsSchema = record({}, { count: number, total: number, totalLevel: number })

/** Returns how many users the promoter has referred. */
export const spreadPeoCount = (signal?: AbortSignal) =>
  backend.get('promoter/people/count', undefined, { schema: referralCountsSchema, signal })

const referredUserSchema = record(
  { nickname: withDefault(text, '') },
  {
    uid: id,
    avatar: text,
    /** Date of registration. */
    time: text,
    /** Number of users they have referred. */
    childCount: number,
    orderCount: number,
    /** Total of their orders. */
    numberCount: text,
    currency: text,
  },
)

/** Number of users that they have invited, total value of their orders (`numberCount`), or number of orders. */
export type ReferredUserSort = 'childCount' | 'numberCount' | 'orderCount'

export interface ReferredUserQuery {
  keyword: string
  /** 0: invited by the promoter; 1: invited by one of these users. */
  grade: 0 | 1
  sortKey: ReferredUserSort | ''
  isAsc?: 'DESC' | 'ASC' | ''
}

/** Returns the users whom the promoter has referred. */
export const spreadPeople = (query: Paging & ReferredUserQuery, signal?: AbortSignal) =>
  backend.get('promoter/people', query, { schema: page(referredUserSchema), signal })

const referredOrderSchema = record(
  {},
  {
    nickname: text,
    avatar: text,
    /** The promoter's commission for the order. */
    number: text,
    currency: text,
    orderNumber: text,
    orderId: text,
    time: text,
  },
)

const referredOrdersSchema = record(
  {
    list: page(
      record(
        { /** The month. */ time: withDefault(text, ''), child: list(referredOrderSchema) },
        { /** Number of orders in the month. */ count: number },
      ),
    ),
    /** Number of orders in all months. */
    count: withDefault(number, 0),
  },
  {},
)

/** Returns the orders of referred users by month. */
export const spreadOrder = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/orders', query, { schema: referredOrdersSchema, signal })

export type RankingPeriod = 'week' | 'month'

const rankedPromoterFields = { nickname: withDefault(text, ''), avatar: withDefault(text, '') }

/** Returns the promoters who have referred the most users in a period. */
export const getRankList = (query: Paging & { type: RankingPeriod }, signal?: AbortSignal) =>
  backend.get('promoter/rank', query, {
    schema: page(record({ uid: id, ...rankedPromoterFields, spreadCount: withDefault(number, 0) })),
    signal,
  })

/** Returns the promoters who have earned the highest commission in a period. */
export const getBrokerageRank = (query: Paging & { type: RankingPeriod }, signal?: AbortSignal) =>
  backend.get('promoter/commission/rank', query, {
    schema: page(record({ ...rankedPromoterFields, brokeragePrice: withDefault(text, '0') }, { currency: text })),
    signal,
  })

/** Returns the user's own place among the promoters with the highest commission; 0 if they have none. */
export const brokerageRankNumber = (query: { type: RankingPeriod }, signal?: AbortSignal) =>
  backend.get('promoter/commission/place', query, { schema: withDefault(number, 0), signal })

const payoutRulesSchema = record(
  {
    /** Minimum payout. */
    minPrice: withDefault(text, '0'),
    /** Amount available for payout. */
    commissionCount: withDefault(text, '0'),
  },
  {
    currency: text,
    /** Commission that is still frozen, and for how many days new commission is frozen. */
    brokenCommission: text,
    brokenDay: number,
  },
)

/** Returns how much the promoter can be paid, and the minimum. */
export const extractUser = (signal?: AbortSignal) =>
  backend.get('promoter/payout/rules', undefined, { schema: payoutRulesSchema, signal })
/** Returns the names of the banks to which promoters can be paid. */
export const extractBank = (signal?: AbortSignal) =>
  backend.get('promoter/payout/banks', undefined, { schema: list(text), signal })

interface WalletPayout {
  name: string
  money: string
  /** URL of a picture of the user's payment code. */
  qrcodeUrl: string
}
/** `cardum` is the number of the bank card, `money` the amount. */
export type PayoutRequest =
  | { extractType: 'bank'; name: string; cardum: string; bankName: string; money: string }
  | ({ extractType: 'weixin'; wechat: string } & WalletPayout)
  | ({ extractType: 'alipay'; alipayCode: string } & WalletPayout)

/** Requests a payout. */
export const extractCash = (payout: PayoutRequest) =>
  backend.post('promoter/payout', payout, { onLostResponse: 'tracked' })
