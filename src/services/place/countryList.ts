import { countrySchema, getCountryList, type CountryRecord } from '@/api/country'
import { list } from '@/utils/server/read'
import { Cache, storage } from '@/utils/storage/cache'
import { getLastPosition } from './position'

const DAY_MS = 86_400_000

/** Returns all countries, cached for a day, or null if the server returns none. */
export async function loadCountryList(): Promise<CountryRecord[] | null> {
  const stored = list(countrySchema)(Cache.getItem('countryList'))
  if (stored.length) return stored
  const position = getLastPosition('city')
  const language = storage.getItem('locale')
  const { data: rows } = await getCountryList(position?.longitude ?? '', position?.latitude ?? '')
  if (!rows.length) return null
  // the language may have changed during the request
  if (storage.getItem('locale') === language) Cache.set('countryList', rows, DAY_MS)
  return rows
}

/**
 * Not used by the app: when the language changes, `CacheManager.clearAll` deletes this list with other regional data.
 */
export const clearCountryListCache = () => Cache.clear('countryList')
