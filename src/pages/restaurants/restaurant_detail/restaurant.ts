import { getRestaurantDetail, restaurantFilter, type RestaurantDetail, type RestaurantFilter, type RestaurantSummary } from '@/api/restaurant'
import type { Json } from '@/config/stored'
import { getRestaurantPreview } from '@/services/restaurants/openRestaurant'
import { createPositionTracker } from '@/services/place/position'
import { retry } from '@/utils/load/retry'
import { useLoad } from '@/utils/load/load'
import { usePage } from '@/utils/screen/page'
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
  const glimpse = getRestaurantPreview(rid)
  const known = positionOf(where)
  const position = createPositionTracker('distance')
  const locating = known ? undefined : position.update()
  const { isVisible: isVisible } = usePage()

  let hasAsked = false
  const loaded = useLoad(
    async signal => {
      // a phone that takes long to find itself does not hold up the restaurant
      await Promise.race([locating, wait(1500)])
      hasAsked = true
      const here = known ?? position.get()
      return retry(() => getRestaurantDetail(rid, here?.latitude, here?.longitude, signal), { retries: 2, delayMs: 1000 })
    },
    // it may have closed meanwhile
    { first: glimpse && firstView(glimpse), refetchOnShow: true },
  )
  void locating?.then(hasChanged => hasChanged && hasAsked && isVisible.value && loaded.refetchInBackground())
  return { where, loaded }
}
