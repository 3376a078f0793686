import { city, type CityRecord } from '@/api/city'
import { CacheKeys } from '@/config/stored'
import { list } from '@/utils/server/read'
import { storage } from '@/utils/storage/cache'

const KEPT = 5

/** The cities chosen lately, the last one first. */
export const getHistoryCities = () => list(city)(storage.getItem(CacheKeys.HISTORY_CITY_LIST))

export function updateHistoryCities(chosen: CityRecord) {
  const others = getHistoryCities().filter(({ cityId }) => cityId !== chosen.cityId)
  storage.setItem(CacheKeys.HISTORY_CITY_LIST, [chosen, ...others].slice(0, KEPT))
}

export const clearHistoryCities = () => storage.removeItem(CacheKeys.HISTORY_CITY_LIST)
