import type { CityRecord } from '@/api/city'
import { CacheKeys } from '@/config/stored'
import { storage } from '@/utils/storage/cache'

const KEPT = 5

/** The cities chosen lately, the last one first. */
export function getHistoryCities() {
  const kept = storage.getItem(CacheKeys.HISTORY_CITY_LIST)
  return Array.isArray(kept) ? kept.filter(Boolean) : []
}

export function updateHistoryCities(city: CityRecord) {
  const others = getHistoryCities().filter(({ cityId }) => cityId !== city.cityId)
  storage.setItem(CacheKeys.HISTORY_CITY_LIST, [city, ...others].slice(0, KEPT))
}

export const clearHistoryCities = () => storage.removeItem(CacheKeys.HISTORY_CITY_LIST)
