import { currentCity, getCityList, type CityRecord, type CurrentCity } from '@/api/city'
import { CACHE_DURATIONS, CacheKeys, type StoredValues } from '@/config/stored'
import { translator } from '@/locale/translator'
import { storage } from '@/utils/storage/cache'

/**
 * The current city is stored under one of two keys: selected by the user, or found from the phone's position.
 * It does not expire; it is only replaced.
 */
const KEYS = ['USER_SELECTED_CITY', 'AUTO_CITY'] as const
type Key = (typeof KEYS)[number]

function readCity(key: Key) {
  const city = currentCity(storage.getItem(CacheKeys[key])) as StoredValues[Key] | undefined
  return city?.cityId ? city : undefined
}

/** @public */
export const getUserSelectedCity = () => readCity('USER_SELECTED_CITY')
/** @public */
export const getAutoCity = () => readCity('AUTO_CITY')
export const getUserCurrentCity = () => getUserSelectedCity() ?? getAutoCity()

/** Whether the stored city is recent enough to use without locating the phone again. */
export const isCityFresh = () => KEYS.some(key => Math.abs(Date.now() - (readCity(key)?.timestamp ?? 0)) < CACHE_DURATIONS[key])

function storeCity(key: Key, city: CurrentCity) {
  for (const other of KEYS) if (other !== key) storage.removeItem(CacheKeys[other])
  storage.setItem(CacheKeys[key], { ...city, timestamp: Date.now(), language: translator.locale })
}

export const storeAutoCity = (city: CurrentCity) => storeCity('AUTO_CITY', city)

export const selectCity = ({ cityId, name, localName, countryCode, latitude, longitude }: CityRecord) =>
  storeCity('USER_SELECTED_CITY', { cityId, userLangCityName: name, localCityName: localName, countryCode, latitude, longitude })

/** Reloads the city's name if it is stored in another language. */
export async function translateCityName() {
  const language = translator.locale
  const city = getUserCurrentCity()
  if (!city?.language || city.language === language) return
  const { data } = await getCityList(city.countryCode, city.cityId)
  const userLangCityName = data.find(({ cityId }) => cityId === city.cityId)?.name
  const key = KEYS.find(key => readCity(key)?.cityId === city.cityId)
  if (userLangCityName && key) storage.setItem(CacheKeys[key], { ...readCity(key)!, userLangCityName, language })
}

/** Forgets the current city and position, so that the phone is located again. */
export function clearCity() {
  for (const key of [...KEYS, 'LOCATION'] as const) storage.removeItem(CacheKeys[key])
}

/** Endpoints name a city's country in different fields. */
export type CityWithCountry = Partial<CurrentCity & Record<'country_code' | 'countryName' | 'country' | 'country_name', string>>

/** Returns undefined if the record does not contain enough information. */
export function isCityInChina(city: CityWithCountry): boolean | undefined {
  const code = city.countryCode ?? city.country_code
  if (code) return ['cn', 'chn', '156'].includes(String(code).toLowerCase())
  const name = city.countryName ?? city.country ?? city.country_name
  if (name) return /china|中国|chinese/i.test(name)
  return Number(city.cityId) >= 1 && Number(city.cityId) <= 1000 ? true : undefined
}
