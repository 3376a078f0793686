import { currentCitySchema, getCityList, type CityRecord, type CurrentCity } from '@/api/city'
import { CACHE_DURATIONS, CacheKeys, type StoredValues } from '@/config/stored'
import { translator } from '@/locale/translator'
import { storage } from '@/utils/storage/cache'

/**
 * The current city of the restaurant finder is stored under one of two keys: selected by the user, or found by the
 * phone's position. It never expires, but is replaced or cleared.
 */
const CITY_KEYS = ['USER_SELECTED_CITY', 'AUTO_CITY'] as const
type CityKey = (typeof CITY_KEYS)[number]

function readCity(key: CityKey) {
  const city = currentCitySchema(storage.getItem(CacheKeys[key])) as StoredValues[CityKey] | undefined
  return city?.cityId ? city : undefined
}

/** Returns the city that the user has selected, if it is the current one. @public */
export const getUserSelectedCity = () => readCity('USER_SELECTED_CITY')
/** Returns the city found by the phone's position, if it is the current one. @public */
export const getAutoCity = () => readCity('AUTO_CITY')
/** Returns the current city, however it was found. */
export const getUserCurrentCity = () => getUserSelectedCity() ?? getAutoCity()

/** Whether the current city is so recent that the phone need not be located again. */
export const isCityFresh = () =>
  CITY_KEYS.some(key => Math.abs(Date.now() - (readCity(key)?.timestamp ?? 0)) < CACHE_DURATIONS[key])

function storeCity(key: CityKey, city: CurrentCity) {
  for (const other of CITY_KEYS) if (other !== key) storage.removeItem(CacheKeys[other])
  storage.setItem(CacheKeys[key], { ...city, timestamp: Date.now(), language: translator.locale })
}

/** Stores the city at the phone's position as the current one. */
export const storeAutoCity = (city: CurrentCity) => storeCity('AUTO_CITY', city)

/** Stores the city that the user has selected as the current one. */
export const selectCity = ({ cityId, name, localName, countryCode, latitude, longitude }: CityRecord) =>
  storeCity('USER_SELECTED_CITY', {
    cityId,
    userLangCityName: name,
    localCityName: localName,
    countryCode,
    latitude,
    longitude,
  })

/** Loads the current city's name in the app's language, if it is stored in another one. */
export async function translateCityName() {
  const language = translator.locale
  const city = getUserCurrentCity()
  if (!city?.language || city.language === language) return
  const { data } = await getCityList(city.countryCode, city.cityId)
  const userLangCityName = data.find(({ cityId }) => cityId === city.cityId)?.name
  const key = CITY_KEYS.find(key => readCity(key)?.cityId === city.cityId)
  if (userLangCityName && key) storage.setItem(CacheKeys[key], { ...readCity(key)!, userLangCityName, language })
}

/** Deletes the stored city and position, so that the phone is located again. */
export function clearCurrentCity() {
  for (const key of [...CITY_KEYS, 'LOCATION'] as const) storage.removeItem(CacheKeys[key])
}

/** A city from any response. Endpoints return its country in different fields. */
export type CityWithCountry = Partial<
  CurrentCity & Record<'country_code' | 'countryName' | 'country' | 'country_name', string>
>

/** Whether the city is in China; undefined if that is unknown. */
export function isCityInChina(city: CityWithCountry): boolean | undefined {
  const code = city.countryCode ?? city.country_code
  if (code) return ['cn', 'chn', '156'].includes(String(code).toLowerCase())
  const name = city.countryName ?? city.country ?? city.country_name
  if (name) return /china|中国|chinese/i.test(name)
  // without a country, only ids up to 1000 are known to be Chinese cities
  return Number(city.cityId) >= 1 && Number(city.cityId) <= 1000 ? true : undefined
}
