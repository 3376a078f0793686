import { currentCity, getCityList, type CityRecord, type CurrentCity } from '@/api/city'
import { CACHE_DURATIONS, CacheKeys, type StoredValues } from '@/config/stored'
import { translator } from '@/locale/translator'
import { storage } from '@/utils/storage/cache'

/**
 * The city that scopes the restaurants is kept in one of two places: as found where the phone is, or as the user
 * picked it. It stays known, however old, until another takes its place.
 */
const KEYS = ['USER_SELECTED_CITY', 'AUTO_CITY'] as const
type Key = (typeof KEYS)[number]

function kept(key: Key) {
  const city = currentCity(storage.getItem(CacheKeys[key])) as StoredValues[Key] | undefined
  return city?.cityId ? city : undefined
}

/** @public */
export const getUserSelectedCity = () => kept('USER_SELECTED_CITY')
/** @public */
export const getAutoCity = () => kept('AUTO_CITY')
export const getUserCurrentCity = () => getUserSelectedCity() ?? getAutoCity()

/** False once the phone may well be in another city. */
export const isCityFresh = () => KEYS.some(key => Math.abs(Date.now() - (kept(key)?.timestamp ?? 0)) < CACHE_DURATIONS[key])

function keep(key: Key, city: CurrentCity) {
  for (const other of KEYS) if (other !== key) storage.removeItem(CacheKeys[other])
  storage.setItem(CacheKeys[key], { ...city, timestamp: Date.now(), language: translator.locale })
}

export const storeAutoCity = (city: CurrentCity) => keep('AUTO_CITY', city)

export const selectCity = ({ cityId, name, localName, countryCode, latitude, longitude }: CityRecord) =>
  keep('USER_SELECTED_CITY', { cityId, userLangCityName: name, localCityName: localName, countryCode, latitude, longitude })

/** Gives the city its name in the language that is read now. */
export async function translateCityName() {
  const language = translator.locale
  const city = getUserCurrentCity()
  if (!city?.language || city.language === language) return
  const { data } = await getCityList(city.countryCode, city.cityId)
  const userLangCityName = data.find(({ cityId }) => cityId === city.cityId)?.name
  const key = KEYS.find(key => kept(key)?.cityId === city.cityId)
  if (userLangCityName && key) storage.setItem(CacheKeys[key], { ...kept(key)!, userLangCityName, language })
}

/** Nothing decides but where the phone is. */
export function clearCity() {
  for (const key of [...KEYS, 'LOCATION'] as const) storage.removeItem(CacheKeys[key])
}

/** The server names the country of a city in several ways. */
export type CityWithCountry = Partial<CurrentCity & Record<'country_code' | 'countryName' | 'country' | 'country_name', string>>

/** Nothing when the city does not tell. */
export function isCityInChina(city: CityWithCountry): boolean | undefined {
  const code = city.countryCode ?? city.country_code
  if (code) return ['cn', 'chn', '156'].includes(String(code).toLowerCase())
  const name = city.countryName ?? city.country ?? city.country_name
  if (name) return /china|中国|chinese/i.test(name)
  return Number(city.cityId) >= 1 && Number(city.cityId) <= 1000 ? true : undefined
}
