import { list, number, or, record, text, type Read, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const place = { countryCode: text, latitude: number, longitude: number }

/** The city selected for the restaurant finder. */
export const currentCity = record({ cityId: number, userLangCityName: text }, { localCityName: text, ...place })
export type CurrentCity = Read<typeof currentCity>

/** A city with its name in the user's language. */
export const city = record({ cityId: number, name: text }, { localName: text, ...place })
export type CityRecord = Read<typeof city>

/** A province, city or district of the address form. */
export interface Region {
  name: string
  /** Only set for cities. */
  cityId?: number
  child?: Region[]
}
export const region: Reader<Region> = record({ name: text }, { cityId: number, child: value => list(region)(value) })

/** Returns the regions for the address form. */
export const getCity = () => backend.get('public/city/tree', undefined, { read: list(region), noAuth: true })

/** Returns all cities, or those related to the given city and country. */
export const getCityList = (countryCode = '', cityId: number | '' = '', signal?: AbortSignal) =>
  backend.get('restaurant/city/list', { cityId, countryCode }, { read: list(city), noAuth: true, signal })

/** Returns the city at a position. */
export const getLocationCity = (latitude: number, longitude: number) =>
  backend.get('restaurant/city/location', { latitude, longitude }, { read: or(currentCity, null), noAuth: true })
