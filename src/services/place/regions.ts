import { getCity, regionSchema, type Region } from '@/api/city'
import { list } from '@/utils/server/read'
import { Cache, storage } from '@/utils/storage/cache'

const WEEK_MS = 604_800_000

/** Loads the provinces with their cities and districts, cached for a week. */
export async function loadRegions(): Promise<Region[]> {
  const stored = list(regionSchema)(Cache.getItem('cityList'))
  if (stored.length) return stored
  const language = storage.getItem('locale')
  const { data } = await getCity()
  // the language may have changed during the request
  if (data.length && storage.getItem('locale') === language)
    Cache.setItem({ name: 'cityList', value: data, expires: WEEK_MS })
  return data
}
