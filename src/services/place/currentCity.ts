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
