import { filled, flag, id, list, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'

/** A shipping address of the shop. */
const address = record({ id, realName: or(text, ''), phone: or(text, '') }, { province: text, city: text, district: text, cityId: number, detail: text, isDefault: flag })
export type ShippingAddress = Read<typeof address>

export const getAddressList = (query: Paging, signal?: AbortSignal) => backend.get('address/list', query, { read: page(address), signal })

export const getAddressDetail = (id: Id, signal?: AbortSignal) => backend.get(serverPath`address/detail/${id}`, undefined, { read: address, signal })

export interface AddressRequest {
  /** 0 for a new address. */
  id: Id
  realName: string
  phone: string
  address: { province: string; city: string; district: string; cityId: number }
  detail: string
  isDefault: boolean
}
const digits = (written: string) => written.replace(/\D/g, '')
const findNew = ({ realName, phone, detail }: AddressRequest) =>
  findNewRow(
    () => loadAllRows(getAddressList),
    saved => saved.realName === realName && digits(saved.phone) === digits(phone) && saved.detail === detail,
    ({ id }) => ({ code: 200, data: { id } }),
  )

/** Returns the id if the address is new. */
export const editAddress = (address: AddressRequest) =>
  backend.post('address/edit', address, { read: or(record({}, { id }), {}), onLostResponse: address.id === 0 ? findNew(address) : 'repeatable' })

export const setAddressDefault = (id: Id) => backend.post('address/default/set', { id }, { onLostResponse: 'repeatable' })

const findRemoved = (removed: Id) => () => async () => (await loadAllRows(getAddressList)).every(({ id }) => id !== removed) && SUCCESS

export const delAddress = (id: Id) => backend.post('address/del', { id }, { onLostResponse: findRemoved(id) })

/** Returns addresses around a position, nearest first. Only the sandbox supports this: phones use the system's geocoder. */
export const getPlacesNear = (position: { latitude: number; longitude: number }) => backend.get('places/near', position, { read: list(record({ address: filled })) })
