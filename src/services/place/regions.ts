import { getCity, regionSchema, type Region } from '@/api/city'
import { list } from '@/utils/server/read'
import { Cache } from '@/utils/storage/cache'

const WEEK_MS = 604_800_000

/** Loads the provinces with their cities and districts, cached for a week. */
export async function loadRegions(): Promise<Region[]> {
  const stored = list(regionSchema)(Cache.getItem('cityList'))
  if (stored.length) return stored
  const { data } = await getCity()
  if (data.length) Cache.setItem({ name: 'cityList', value: data, expires: WEEK_MS })
  return data
}
