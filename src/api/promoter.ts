import { id, list, number, or, page, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** A promoter's earnings. */
const summary = record(
  {},
  {
    /** Current balance. */
    commissionCount: text,
    /** Yesterday's earnings. */
    lastDayCount: text,
    /** Total payouts. */
    extractCount: text,
    currency: text,
  },
)

export const getSpreadInfo = (signal?: AbortSignal) => backend.get('promoter/summary', undefined, { read: summary, signal })

const payout = record(
  { extractPrice: or(text, '') },
  {
    /** -1 rejected, 0 pending, 1 paid out. */
    status: number,
    createTime: text,
    currency: text,
  },
)

/** Returns the user's payout requests by month. */
export const getRecordApi = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/payouts', query, { read: page(record({ date: or(text, ''), list: list(payout) })), signal })

const commission = record(
  { title: or(text, ''), price: or(text, '') },
  {
    /** 1 for income. */
    type: number,
    updateTime: text,
    currency: text,
  },
)

/** Returns income and payouts by month. */
export const getCommissionInfo = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/commissions', query, { read: page(record({ date: or(text, ''), list: list(commission) })), signal })

/** The number of users referred by a promoter: all, direct and indirect. */
const counts = record({}, { count: number, total: number, totalLevel: number })

export const spreadPeoCount = (signal?: AbortSignal) => backend.get('promoter/people/count', undefined, { read: counts, signal })

const member = record(
  { nickname: or(text, '') },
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

export type MemberSort = 'childCount' | 'numberCount' | 'orderCount'

export interface MemberQuery {
  keyword: string
  /** 0: referred directly; 1: referred by one of these users. */
  grade: 0 | 1
  sortKey: MemberSort | ''
  isAsc?: 'DESC' | 'ASC' | ''
}

export const spreadPeople = (query: Paging & MemberQuery, signal?: AbortSignal) => backend.get('promoter/people', query, { read: page(member), signal })

const memberOrder = record(
  {},
  {
    nickname: text,
    avatar: text,
    /** Commission for the order. */
    number: text,
    currency: text,
    orderNumber: text,
    orderId: text,
    time: text,
  },
)

const memberOrders = record(
  {
    list: page(record({ time: or(text, ''), child: list(memberOrder) }, { count: number })),
    /** Total of all months. */
    count: or(number, 0),
  },
  {},
)

/** Returns the orders of referred users by month. */
export const spreadOrder = (query: Paging, signal?: AbortSignal) => backend.get('promoter/orders', query, { read: memberOrders, signal })

export type Period = 'week' | 'month'

const ranked = { nickname: or(text, ''), avatar: or(text, '') }

/** Returns the promoters with the most referred users. */
export const getRankList = (query: Paging & { type: Period }, signal?: AbortSignal) =>
  backend.get('promoter/rank', query, { read: page(record({ uid: id, ...ranked, spreadCount: or(number, 0) })), signal })

/** Returns the promoters with the highest commission. */
export const getBrokerageRank = (query: Paging & { type: Period }, signal?: AbortSignal) =>
  backend.get('promoter/commission/rank', query, { read: page(record({ ...ranked, brokeragePrice: or(text, '0') }, { currency: text })), signal })

/** Returns the user's own rank; 0 if not ranked. */
export const brokerageRankNumber = (query: { type: Period }, signal?: AbortSignal) => backend.get('promoter/commission/place', query, { read: or(number, 0), signal })

const payoutRules = record(
  {
    /** Minimum payout. */
    minPrice: or(text, '0'),
    /** Amount available for payout. */
    commissionCount: or(text, '0'),
  },
  {
    currency: text,
    /** Amount that is still frozen, and for how many days. */
    brokenCommission: text,
    brokenDay: number,
  },
)

export const extractUser = (signal?: AbortSignal) => backend.get('promoter/payout/rules', undefined, { read: payoutRules, signal })
/** Returns the names of the supported banks. */
export const extractBank = (signal?: AbortSignal) => backend.get('promoter/payout/banks', undefined, { read: list(text), signal })

interface ToAccount {
  name: string
  money: string
  /** URL of a picture of the user's payment code. */
  qrcodeUrl: string
}
export type PayoutRequest =
  | { extractType: 'bank'; name: string; cardum: string; bankName: string; money: string }
  | ({ extractType: 'weixin'; wechat: string } & ToAccount)
  | ({ extractType: 'alipay'; alipayCode: string } & ToAccount)

export const extractCash = (wanted: PayoutRequest) => backend.post('promoter/payout', wanted, { onLostResponse: 'tracked' })
