import { countrySchema, getCountryList, type CountryRecord } from '@/api/country'
import { list } from '@/utils/server/read'
import { wait } from '@/utils/screen/wait'
import { Cache, storage } from '@/utils/storage/cache'
import { getLastPosition, waitForPosition } from './position'

const DAY_MS = 86_400_000
/** How long a form waits until the phone has been located. The user may already be typing a phone number. */
const POSITION_TIMEOUT_MS = 3000

/** Returns all countries, cached for a day, or null if the server returns none. */
export async function loadCountryList(): Promise<CountryRecord[] | null> {
  const stored = list(countrySchema)(Cache.getItem('countryList'))
  if (stored.length) return stored
  const position = getLastPosition('country')
  const language = storage.getItem('locale')
  const { data: rows } = await getCountryList(position?.longitude ?? '', position?.latitude ?? '')
  if (!rows.length) return null
  // during the request, the language may have changed, or the phone may have been located
  if (storage.getItem('locale') === language && getLastPosition('country')?.latitude === position?.latitude)
    Cache.set('countryList', rows, DAY_MS)
  return rows
}

/** Like `loadCountryList`, but the country where the user is comes first, unless locating the phone takes too long. */
export async function loadCountriesNearestFirst() {
  await Promise.race([waitForPosition(), wait(POSITION_TIMEOUT_MS)])
  return loadCountryList()
}

/**
 * Not used by the app: when the language changes, `CacheManager.clearAll` deletes this list with other regional data.
 */
export const clearCountryListCache = () => Cache.clear('countryList')
