import { list, number, or, record, text, type Read, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const place = { countryCode: text, latitude: number, longitude: number }

/** The city that scopes what the restaurant finder shows. */
export const currentCity = record({ cityId: number, userLangCityName: text }, { localCityName: text, ...place })
export type CurrentCity = Read<typeof currentCity>

/** One city that the server knows, by its name in the user's language. */
export const city = record({ cityId: number, name: text }, { localName: text, ...place })
export type CityRecord = Read<typeof city>

/** A province, city or district of the address form. */
export interface Region {
  name: string
  /** Of a city. */
  cityId?: number
  child?: Region[]
}
export const region: Reader<Region> = record({ name: text }, { cityId: number, child: value => list(region)(value) })

/** The regions that the address form chooses from. */
export const getCity = () => backend.get('public/city/tree', undefined, { read: list(region), noAuth: true })

/** Every city, or those that go with one city and its country. */
export const getCityList = (countryCode = '', cityId: number | '' = '', signal?: AbortSignal) =>
  backend.get('restaurant/city/list', { cityId, countryCode }, { read: list(city), noAuth: true, signal })

/** The city at a position. */
export const getLocationCity = (latitude: number, longitude: number) =>
  backend.get('restaurant/city/location', { latitude, longitude }, { read: or(currentCity, null), noAuth: true })
