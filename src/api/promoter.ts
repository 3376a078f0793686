import { id, list, number, or, page, record, text, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** What a promoter has earned. */
const summary = record(
  {},
  {
    /** Held now. */
    commissionCount: text,
    /** Earned yesterday. */
    lastDayCount: text,
    /** Paid out so far. */
    extractCount: text,
    currency: text,
  },
)

export const getSpreadInfo = (signal?: AbortSignal) => backend.get('promoter/summary', undefined, { read: summary, signal })

const payout = record(
  { extractPrice: or(text, '') },
  {
    /** -1 refused, 0 under review, 1 paid out. */
    status: number,
    createTime: text,
    currency: text,
  },
)

/** What the user wanted to have paid out, by month. */
export const getRecordApi = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/payouts', query, { read: page(record({ date: or(text, ''), list: list(payout) })), signal })

const commission = record(
  { title: or(text, ''), price: or(text, '') },
  {
    /** 1 for what came in. */
    type: number,
    updateTime: text,
    currency: text,
  },
)

/** What was earned, and where it went, by month. */
export const getCommissionInfo = (query: Paging, signal?: AbortSignal) =>
  backend.get('promoter/commissions', query, { read: page(record({ date: or(text, ''), list: list(commission) })), signal })

/** Everybody whom a promoter brought, then those of either level. */
const counts = record({}, { count: number, total: number, totalLevel: number })

export const spreadPeoCount = (signal?: AbortSignal) => backend.get('promoter/people/count', undefined, { read: counts, signal })

const member = record(
  { nickname: or(text, '') },
  {
    uid: id,
    avatar: text,
    /** When they joined. */
    time: text,
    /** How many they have brought themselves. */
    childCount: number,
    orderCount: number,
    /** What their orders come to. */
    numberCount: text,
    currency: text,
  },
)

export type MemberSort = 'childCount' | 'numberCount' | 'orderCount'

export interface MemberQuery {
  keyword: string
  /** 0: invited by the promoter; 1: by one of these. */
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
    /** The commission earned by it. */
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
    /** Of all months. */
    count: or(number, 0),
  },
  {},
)

/** What the people brought have bought, by month. */
export const spreadOrder = (query: Paging, signal?: AbortSignal) => backend.get('promoter/orders', query, { read: memberOrders, signal })

export type Period = 'week' | 'month'

const ranked = { nickname: or(text, ''), avatar: or(text, '') }

/** Promoters by the number of people whom they brought. */
export const getRankList = (query: Paging & { type: Period }, signal?: AbortSignal) =>
  backend.get('promoter/rank', query, { read: page(record({ uid: id, ...ranked, spreadCount: or(number, 0) })), signal })

/** Promoters by what they earned. */
export const getBrokerageRank = (query: Paging & { type: Period }, signal?: AbortSignal) =>
  backend.get('promoter/commission/rank', query, { read: page(record({ ...ranked, brokeragePrice: or(text, '0') }, { currency: text })), signal })

/** The user's own place among these; 0 for none. */
export const brokerageRankNumber = (query: { type: Period }, signal?: AbortSignal) => backend.get('promoter/commission/place', query, { read: or(number, 0), signal })

const payoutRules = record(
  {
    /** The least that is paid out at once. */
    minPrice: or(text, '0'),
    /** What can be paid out now. */
    commissionCount: or(text, '0'),
  },
  {
    currency: text,
    /** What is still frozen, and for how many days. */
    brokenCommission: text,
    brokenDay: number,
  },
)

export const extractUser = (signal?: AbortSignal) => backend.get('promoter/payout/rules', undefined, { read: payoutRules, signal })
/** The names of the banks to which is paid. */
export const extractBank = (signal?: AbortSignal) => backend.get('promoter/payout/banks', undefined, { read: list(text), signal })

interface ToAccount {
  name: string
  money: string
  /** The address of a picture of the user's payment code. */
  qrcodeUrl: string
}
export type PayoutRequest =
  | { extractType: 'bank'; name: string; cardum: string; bankName: string; money: string }
  | ({ extractType: 'weixin'; wechat: string } & ToAccount)
  | ({ extractType: 'alipay'; alipayCode: string } & ToAccount)

export const extractCash = (wanted: PayoutRequest) => backend.post('promoter/payout', wanted, { onLostResponse: 'tracked' })
