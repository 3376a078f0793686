import { flag, id, or, page, record, text, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

/** Where the shop sends to. */
const address = record(
  { id, realName: or(text, ''), phone: or(text, '') },
  { province: text, city: text, district: text, detail: text, isDefault: flag },
)
export type ShippingAddress = Read<typeof address>

export const getAddressList = (query: { page: number; limit: number }, signal?: AbortSignal) => request.get('address/list', query, { read: page(address), signal })
