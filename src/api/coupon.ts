import { request } from '@/utils/server/request'

export interface CouponRecord {
  id: number
  name: string
  /** The amount taken off. */
  money: number | string
  /** The order amount from which it applies. */
  minPrice?: number | string
}

export const getCoupons = (query: { page: number; limit: number }) => request.get<CouponRecord[]>('coupons', query, { noAuth: true })
