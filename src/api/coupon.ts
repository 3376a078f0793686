import { id, page, record, text, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

const coupon = record(
  {
    id,
    name: text,
    /** The amount taken off. */
    money: text,
  },
  {
    /** The order amount from which it applies. */
    minPrice: text,
    currency: text,
  },
)
export type CouponRecord = Read<typeof coupon>

export const getCoupons = (query: { page: number; limit: number }, signal?: AbortSignal) =>
  request.get('coupons', query, { read: page(coupon), noAuth: true, signal })
