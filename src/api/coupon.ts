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
    /** The discount. */
    money: text,
    /** The minimum order amount. */
    minPrice: text,
    currency: text,
    /** Valid for: 1 any product, 2 some products, 3 a category. */
    useType: number,
    /** Days of validity after receipt; not set for coupons with fixed dates. */
    day: number,
    useStartTimeStr: text,
    useEndTimeStr: text,
    /** Whether the user has the coupon; "again" if they had it and can receive another. */
    isUse: owned,
    /** Status of a coupon that the user owns. */
    validStr: oneOf('usable', 'unusable', 'overdue', 'notStart'),
  },
)
export type CouponRecord = Read<typeof coupon>

/** Returns the available coupons, optionally for one product. `type` filters by `useType`; empty for all. */
export const getCoupons = (query: Paging & { productId?: Id; type?: '' | 1 | 2 | 3 }, signal?: AbortSignal) =>
  backend.get('coupons', query, { read: page(coupon), noAuth: true, signal })

/** Checks whether `isUse` has changed: if the coupon can be received again, it was already "again" before. */
const findReceived =
  ({ id, useType, isUse }: CouponRecord) =>
  () => {
    const type = ([1, 2, 3] as const).find(type => type === useType) ?? ''
    return async () => {
      const now = (await loadAllRows(query => getCoupons({ ...query, type }))).find(one => one.id === id)
      return Boolean(now?.isUse) && now?.isUse !== isUse && SUCCESS
    }
  }

/** Adds a coupon to the user's coupons. */
export const setCouponReceive = (coupon: CouponRecord) => backend.post('coupon/receive', { couponId: coupon.id }, { onLostResponse: findReceived(coupon) })

/** Returns the user's coupons; "unusable" are the used and expired ones. */
export const getUserCoupons = (query: Paging & { type: 'usable' | 'unusable' }, signal?: AbortSignal) => backend.get('coupon/list', query, { read: page(coupon), signal })
