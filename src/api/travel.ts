import { id, list, page, record, text, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

export type TravelCategory = 'ALL' | 'IND' | 'FAM' | 'BGT' | 'LGT'

/** A travel product in a list. Any field may be missing. */
const product = record(
  {},
  {
    id,
    productId: id,
    /** Its first number before a capital D gives the days. */
    productCode: text,
    title: text,
    productName: text,
    cityName: text,
    images: list(text),
    imageList: list(text),
  },
)
export type TravelProduct = Read<typeof product>

export const getTravelProductList = (query: { current: number; size: number; productType: TravelCategory }, signal?: AbortSignal) =>
  request.get('travel/product/list', query, { read: page(product), noAuth: true, signal })
