import { request } from '@/utils/server/request'

export type TravelCategory = 'ALL' | 'IND' | 'FAM' | 'BGT' | 'LGT'

/** A travel product in a list. Any field may be missing. */
export interface TravelProduct {
  id?: number
  productId?: number
  /** Its first number before a capital D gives the days. */
  productCode?: string
  title?: string
  productName?: string
  cityName?: string
  images?: string[]
  imageList?: string[]
}

export const getTravelProductList = (query: { current: number; size: number; productType: TravelCategory }, signal?: AbortSignal) =>
  request.get<TravelProduct[]>('travel/product/list', query, { noAuth: true, signal })
