import { getRestaurantDetail, restaurantFilter, type RestaurantDetail, type RestaurantFilter, type RestaurantSummary } from '@/api/restaurant'
import type { Json } from '@/config/stored'
import { glimpseOf } from '@/services/restaurants/openRestaurant'
import { findPosition, lastPosition } from '@/services/place/position'
import { askAgain } from '@/utils/load/askAgain'
import { useLoad } from '@/utils/load/load'
import { wait } from '@/utils/screen/wait'
import { parseRecord } from '@/utils/storage/cache'
import { positionOf } from './checkin'

/** What the list said is shown until the server has said more. */
const firstView = ({ name, localName, address, image, ...rest }: RestaurantSummary): RestaurantDetail => ({
  ...rest,
  name: { target: name, source: localName },
  address: { target: address, source: address },
  sliderImage: image ? [image] : [],
  phoneNumberList: [],
  businessHourList: [],
})

/** The restaurant of a detail screen, and the question that led to it. */
export function useRestaurant(rid = '', question = '') {
  const where = parseRecord(question as Json<RestaurantFilter>, restaurantFilter) ?? {}
  const glimpse = glimpseOf(rid)

  async function locate() {
    const known = positionOf(where)
    if (known) return known
    const found = findPosition('distance').catch(error => console.warn('[Restaurant] No new position:', error))
    // a phone that takes long to find itself does not hold up the restaurant
    return (await Promise.race([found, wait(1500)])) ?? lastPosition()
  }

  const loaded = useLoad(
    async signal => {
      const here = await locate()
      return askAgain(() => getRestaurantDetail(rid, here?.latitude, here?.longitude, signal), { retries: 2, pause: 1000 })
    },
    { first: glimpse && firstView(glimpse) },
  )
  return { where, loaded }
}
