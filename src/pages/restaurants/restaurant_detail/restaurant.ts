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

/** Converts a tour from a list, to be shown until its details are loaded. */
const toRestaurantDetail = ({ name, localName, address, image, ...rest }: RestaurantSummary): RestaurantDetail => ({
  ...rest,
  name: { target: name, source: localName },
  address: { target: address, source: address },
  sliderImage: image ? [image] : [],
  phoneNumberList: [],
  businessHourList: [],
})

/** Loads a restaurant. `where` is the list filter from which it was opened. */
export function useRestaurant(rid = '', question = '') {
  const where = parseRecord(question as Json<RestaurantFilter>, restaurantFilter) ?? {}
  const preview = getRestaurantPreview(rid)
  const filterPosition = positionOf(where)
  const position = createPositionTracker('distance')
  const locating = filterPosition ? undefined : position.update()
  const { isVisible } = usePage()

  let hasAsked = false
  const loaded = useLoad(
    async signal => {
      // do not delay the request if locating the device takes long
      await Promise.race([locating, wait(1500)])
      hasAsked = true
      const currentPosition = filterPosition ?? position.get()
      return retry(() => getRestaurantDetail(rid, currentPosition?.latitude, currentPosition?.longitude, signal), { retries: 2, delayMs: 1000 })
    },
    // the restaurant may have closed in the meantime
    { first: preview && toRestaurantDetail(preview), refetchOnShow: true },
  )
  void locating?.then(hasChanged => hasChanged && hasAsked && isVisible.value && loaded.refetchInBackground())
  return { where, loaded }
}
