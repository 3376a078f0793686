import {
  flag,
  id,
  number,
  oneOf,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'

/** Reads whether the user has received the coupon. The server sends 2 if they had it and can receive another one. */
const ownershipSchema: Schema<boolean | 'again'> = value => (number(value) === 2 ? 'again' : flag(value))

export const couponSchema = record(
  {
    id,
    name: withDefault(text, ''),
  },
  {
    /** The discount. */
    money: text,
    /** The minimum order amount. */
    minPrice: text,
    currency: text,
    /** Valid for: 1 any product, 2 some products, 3 a category. */
    useType: number,
    /** Days of validity after receipt; 0 or missing for coupons with fixed dates. */
    day: number,
    useStartTimeStr: text,
    useEndTimeStr: text,
    /** Whether the user has received the coupon; "again" if they can receive another one. */
    isUse: ownershipSchema,
    /** Status of a coupon that the user owns; "unusable" means used. Missing for coupons that users can receive. */
    validStr: oneOf('usable', 'unusable', 'overdue', 'notStart'),
  },
)
export type CouponRecord = Infer<typeof couponSchema>

/**
 * Returns the coupons that users can receive, optionally for one product. `type` filters by `useType`; empty for all.
 */
export const getCoupons = (query: Paging & { productId?: Id; type?: '' | 1 | 2 | 3 }, signal?: AbortSignal) =>
  backend.get('coupons', query, { schema: page(couponSchema), noAuth: true, signal })

/**
 * For a lost response: the coupon was received if `isUse` is set and differs from its value before the request, which
 * may already have been "again".
 */
const findReceivedCoupon =
  ({ id, useType, isUse }: CouponRecord) =>
  () => {
    const type = ([1, 2, 3] as const).find(type => type === useType) ?? ''
    return async () => {
      const received = (await loadAllRows(query => getCoupons({ ...query, type }))).find(listed => listed.id === id)
      return Boolean(received?.isUse) && received?.isUse !== isUse && SUCCESS
    }
  }

/** Receives a coupon: adds it to the user's own. */
export const setCouponReceive = (coupon: CouponRecord) =>
  backend.post('coupon/receive', { couponId: coupon.id }, { onLostResponse: findReceivedCoupon(coupon) })

/** Returns the user's own coupons: those that can be used, or the used and expired ones ("unusable"). */
export const getUserCoupons = (query: Paging & { type: 'usable' | 'unusable' }, signal?: AbortSignal) =>
  backend.get('coupon/list', query, { schema: page(couponSchema), signal })
