import { citySchema, type CityRecord } from '@/api/city'
import { CacheKeys } from '@/config/stored'
import { list } from '@/utils/server/read'
import { storage } from '@/utils/storage/cache'

const MAX_STORED_CITIES = 5

/** Returns the recently selected cities, the latest first. */
export const getHistoryCities = () => list(citySchema)(storage.getItem(CacheKeys.HISTORY_CITY_LIST))

/** Adds a city to the start of the history, or moves it there. */
export function updateHistoryCities(selectedCity: CityRecord) {
  const otherCities = getHistoryCities().filter(({ cityId }) => cityId !== selectedCity.cityId)
  storage.setItem(CacheKeys.HISTORY_CITY_LIST, [selectedCity, ...otherCities].slice(0, MAX_STORED_CITIES))
}

export const clearHistoryCities = () => storage.removeItem(CacheKeys.HISTORY_CITY_LIST)
