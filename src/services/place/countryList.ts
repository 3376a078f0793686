import { country, getCountryList, type CountryRecord } from '@/api/country'
import { list } from '@/utils/server/read'
import { Cache, storage } from '@/utils/storage/cache'
import { getLastPosition } from './position'

const DAY = 86_400_000

/** The countries as the backend names them, kept for a day; null when it gave none. */
export async function loadCountryList(): Promise<CountryRecord[] | null> {
  const kept = list(country)(Cache.getItem('countryList'))
  if (kept.length) return kept
  const position = getLastPosition('city')
  const language = storage.getItem('locale')
  const { data: rows } = await getCountryList(position?.longitude ?? '', position?.latitude ?? '')
  if (!rows.length) return null
  // a late answer names them in the language that the user has left
  if (storage.getItem('locale') === language) Cache.set('countryList', rows, DAY)
  return rows
}

/** The names are in the language of the day: a language switch asks anew. */
export const clearCountryListCache = () => Cache.clear('countryList')
