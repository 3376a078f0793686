import { list, number, withDefault, record, text, type Infer, type Schema } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const locationFields = { countryCode: text, latitude: number, longitude: number }

/** The current city of the restaurant finder: selected by the user, or found by the phone's position. */
export const currentCitySchema = record(
  { cityId: number, userLangCityName: text },
  { localCityName: text, ...locationFields },
)
export type CurrentCity = Infer<typeof currentCitySchema>

/** A city with its name in the user's language. */
export const citySchema = record({ cityId: number, name: text }, { localName: text, ...locationFields })
export type CityRecord = Infer<typeof citySchema>

/** A province, city or district of the address form. */
export interface Region {
  name: string
  /** Only cities have one. */
  cityId?: number
  child?: Region[]
}
export const regionSchema: Schema<Region> = record(
  { name: text },
  { cityId: number, child: value => list(regionSchema)(value) },
)

/** Returns all provinces with their cities and districts, for the address form. */
export const getCity = () => backend.get('public/city/tree', undefined, { schema: list(regionSchema), noAuth: true })

/**
 * Returns all cities of the restaurant finder, or those in the country of one city: `countryCode` and `cityId` are that
 * city's.
 */
export const getCityList = (countryCode = '', cityId: number | '' = '', signal?: AbortSignal) =>
  backend.get('restaurant/city/list', { cityId, countryCode }, { schema: list(citySchema), noAuth: true, signal })

/** Returns the city at a position. */
export const getLocationCity = (latitude: number, longitude: number) =>
  backend.get(
    'restaurant/city/location',
    { latitude, longitude },
    { schema: withDefault(currentCitySchema, null), noAuth: true },
  )
