import { filled, flag, id, list, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

/** Where the shop sends to. */
const address = record({ id, realName: or(text, ''), phone: or(text, '') }, { province: text, city: text, district: text, cityId: number, detail: text, isDefault: flag })
export type ShippingAddress = Read<typeof address>

export const getAddressList = (query: Paging, signal?: AbortSignal) => request.get('address/list', query, { read: page(address), signal })

export const getAddressDetail = (id: Id, signal?: AbortSignal) => request.get(`address/detail/${id}`, undefined, { read: address, signal })

export interface AddressRequest {
  /** 0 for a new one. */
  id: Id
  realName: string
  phone: string
  address: { province: string; city: string; district: string; cityId: number }
  detail: string
  isDefault: boolean
}
/** Answers with the id of a new address. */
export const editAddress = (address: AddressRequest) => request.post('address/edit', address, { read: or(record({}, { id }), {}) })

export const setAddressDefault = (id: Id) => request.post('address/default/set', { id })

export const delAddress = (id: Id) => request.post('address/del', { id })

/** Addresses around a position, the nearest first. */
export const getPlacesNear = (position: { latitude: number; longitude: number }) => request.get('places/near', position, { read: list(record({ address: filled })) })
