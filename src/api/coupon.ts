import { flag, id, number, oneOf, or, page, record, text, type Id, type Paging, type Read, type Reader } from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'

const owned: Reader<boolean | 'again'> = value => (number(value) === 2 ? 'again' : flag(value))

export const coupon = record(
  {
    id,
    name: or(text, ''),
  },
  {
    /** The amount taken off. */
    money: text,
    /** The order amount from which it applies. */
    minPrice: text,
    currency: text,
    /** What it is for: 1 anything, 2 some products, 3 a category. */
    useType: number,
    /** Days for which it holds once it is received; those of fixed days have none. */
    day: number,
    useStartTimeStr: text,
    useEndTimeStr: text,
    /** The user has it; "again" when they had it, and can take another. */
    isUse: owned,
    /** How one of the user's own stands. */
    validStr: oneOf('usable', 'unusable', 'overdue', 'notStart'),
  },
)
export type CouponRecord = Read<typeof coupon>

/** Those for a product, when one is named; `type` is what they are for, empty for all. */
export const getCoupons = (query: Paging & { productId?: Id; type?: '' | 1 | 2 | 3 }, signal?: AbortSignal) =>
  backend.get('coupons', query, { read: page(coupon), noAuth: true, signal })

/** Whether the user has an offered coupon now. One that can be taken again was theirs before. */
const findReceived =
  ({ id, useType, isUse }: CouponRecord) =>
  () => {
    const type = ([1, 2, 3] as const).find(type => type === useType) ?? ''
    return async () => {
      const now = (await loadAllRows(query => getCoupons({ ...query, type }))).find(one => one.id === id)
      return Boolean(now?.isUse) && now?.isUse !== isUse && SUCCESS
    }
  }

/** The user takes a coupon. */
export const setCouponReceive = (coupon: CouponRecord) => backend.post('coupon/receive', { couponId: coupon.id }, { onLostResponse: findReceived(coupon) })

/** Those that the user has: to be used, or used and lapsed. */
export const getUserCoupons = (query: Paging & { type: 'usable' | 'unusable' }, signal?: AbortSignal) => backend.get('coupon/list', query, { read: page(coupon), signal })
