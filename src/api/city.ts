import { request } from '@/utils/server/request'

/** The city that scopes what the restaurant finder shows. */
export interface CurrentCity {
  cityId: number
  userLangCityName: string
  localCityName?: string
  countryCode?: string
  latitude?: number
  longitude?: number
}

/** One city that the server knows. */
export interface CityRecord {
  cityId: number
  /** In the user's language. */
  name: string
  localName?: string
  latitude?: number
  longitude?: number
  countryCode?: string
}

/** A province, city or district of the address form. */
export interface Region {
  name: string
  /** Of a city. */
  cityId?: number
  child?: Region[]
}

/** The regions that the address form chooses from. */
export const getCity = () => request.get<Region[]>('public/city/tree', undefined, { noAuth: true })

/** Every city, or those that go with one city and its country. */
export const getCityList = (countryCode = '', cityId: number | '' = '') =>
  request.get<CityRecord[]>('restaurant/city/list', { cityId, countryCode }, { noAuth: true })

/** The city at a position. */
export const getLocationCity = (latitude: number, longitude: number) =>
  request.get<CurrentCity | null>('restaurant/city/location', { latitude, longitude }, { noAuth: true })
