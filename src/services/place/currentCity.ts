import { currentCity, type CityRecord, type CurrentCity } from '@/api/city'
import { CACHE_DURATIONS, CacheKeys } from '@/config/stored'
import { storage } from '@/utils/storage/cache'

/** The city that scopes the restaurants: two stored copies, each of which counts while it is fresh. */
type Copy = 'AUTO_CITY' | 'USER_SELECTED_CITY'

function fresh(copy: Copy) {
  const city = storage.getItem(CacheKeys[copy])
  return city && Math.abs(Date.now() - city.timestamp) < CACHE_DURATIONS[copy] ? currentCity(city) : undefined
}

/** The city that the user picked. */
export const getUserSelectedCity = () => fresh('USER_SELECTED_CITY')
/** The city found from the phone's position. */
export const getAutoCity = () => fresh('AUTO_CITY')
export const getUserCurrentCity = () => getUserSelectedCity() ?? getAutoCity()

export const keepAutoCity = (city: CurrentCity) => storage.setItem(CacheKeys.AUTO_CITY, { ...city, timestamp: Date.now() })

export function selectCity({ cityId, name, localName, countryCode, latitude, longitude }: CityRecord) {
  const city = { cityId, userLangCityName: name, localCityName: localName, countryCode, latitude, longitude }
  storage.setItem(CacheKeys.USER_SELECTED_CITY, { ...city, timestamp: Date.now() })
  storage.removeItem(CacheKeys.AUTO_CITY)
}

/** Nothing decides but where the phone is. */
export function forgetCity() {
  for (const key of ['USER_SELECTED_CITY', 'AUTO_CITY', 'LOCATION'] as const) storage.removeItem(CacheKeys[key])
}

/** The server names the country of a city in several ways. */
export type FoundCity = Partial<CurrentCity & Record<'country_code' | 'countryName' | 'country' | 'country_name', string>>

/** Nothing when the city does not tell. */
export function isCityInChina(city: FoundCity): boolean | undefined {
  const code = city.countryCode ?? city.country_code
  if (code) return ['cn', 'chn', '156'].includes(String(code).toLowerCase())
  const name = city.countryName ?? city.country ?? city.country_name
  if (name) return /china|中国|chinese/i.test(name)
  return Number(city.cityId) >= 1 && Number(city.cityId) <= 1000 ? true : undefined
}
