import {
  nonBlankText,
  flag,
  id,
  list,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
} from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'

/** An address of the user to which the shop delivers. */
const addressSchema = record(
  { id, realName: withDefault(text, ''), phone: withDefault(text, '') },
  { province: text, city: text, district: text, cityId: number, detail: text, isDefault: flag },
)
export type ShippingAddress = Infer<typeof addressSchema>

export const getAddressList = (query: Paging, signal?: AbortSignal) =>
  backend.get('address/list', query, { schema: page(addressSchema), signal })

export const getAddressDetail = (id: Id, signal?: AbortSignal) =>
  backend.get(serverPath`address/detail/${id}`, undefined, { schema: addressSchema, signal })

/** An address to create or change. */
export interface AddressRequest {
  /** 0 for a new address. */
  id: Id
  realName: string
  phone: string
  address: { province: string; city: string; district: string; cityId: number }
  detail: string
  isDefault: boolean
}
const removeNonDigits = (phoneNumber: string) => phoneNumber.replace(/\D/g, '')
const findNewAddress = ({ realName, phone, detail }: AddressRequest) =>
  findNewRow(
    () => loadAllRows(getAddressList),
    saved =>
      saved.realName === realName && removeNonDigits(saved.phone) === removeNonDigits(phone) && saved.detail === detail,
    ({ id }) => ({ code: 200, data: { id } }),
  )

/** Creates or changes an address. Returns the id of a new one. */
export const editAddress = (address: AddressRequest) =>
  backend.post('address/edit', address, {
    schema: withDefault(record({}, { id }), {}),
    onLostResponse: address.id === 0 ? findNewAddress(address) : 'repeatable',
  })

export const setAddressDefault = (id: Id) =>
  backend.post('address/default/set', { id }, { onLostResponse: 'repeatable' })

const findDeletion = (deletedId: Id) => () => async () =>
  (await loadAllRows(getAddressList)).every(({ id }) => id !== deletedId) && SUCCESS

export const delAddress = (id: Id) => backend.post('address/del', { id }, { onLostResponse: findDeletion(id) })

/**
 * Returns addresses around a position, nearest first. Only the sandbox supports this: phones use the system's geocoder.
 */
export const getPlacesNear = (position: { latitude: number; longitude: number }) =>
  backend.get('places/near', position, { schema: list(record({ address: nonBlankText })) })
