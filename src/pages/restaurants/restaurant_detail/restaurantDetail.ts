import {
  getRestaurantDetail,
  restaurantFilterSchema,
  type RestaurantDetail,
  type RestaurantFilter,
  type RestaurantSummary,
} from '@/api/restaurant'
import type { Json } from '@/config/stored'
import { getRestaurantPreview } from '@/services/restaurants/openRestaurant'
import { createPositionTracker } from '@/services/place/position'
import { retry } from '@/utils/load/retry'
import { useLoad } from '@/utils/load/load'
import { usePage } from '@/utils/screen/page'
import { wait } from '@/utils/screen/wait'
import { parseRecord } from '@/utils/storage/cache'
import { parsePosition } from './checkin'

/** Converts a restaurant from a list, so that its page can show it until the details are loaded. */
const toRestaurantDetail = ({ name, localName, address, image, ...rest }: RestaurantSummary): RestaurantDetail => ({
  ...rest,
  name: { target: name, source: localName },
  address: { target: address, source: address },
  sliderImage: image ? [image] : [],
  phoneNumberList: [],
  businessHourList: [],
})

/**
 * Loads the details of a restaurant. Also returns the parsed `listFilterJson`, the filter of the list from which the
 * restaurant was opened.
 */
export function useRestaurantDetail(rid = '', listFilterJson = '') {
  const listFilter = parseRecord(listFilterJson as Json<RestaurantFilter>, restaurantFilterSchema) ?? {}
  const preview = getRestaurantPreview(rid)
  /** The position in the list's filter. Only for the first request: the user may have moved before the next one. */
  let listPosition = parsePosition(listFilter)
  const position = createPositionTracker('distance')
  const { isVisible } = usePage()

  async function getCurrentPosition() {
    let hasSentRequest = false
    const positionUpdate = position.update()
    // if the device position changes after the request was sent, refetch to get the right distance
    void positionUpdate.then(
      hasChanged => hasChanged && hasSentRequest && isVisible.value && detail.refetchInBackground(),
    )
    // do not delay the request for long if the device position is slow to arrive
    await Promise.race([positionUpdate, wait(1500)])
    hasSentRequest = true
    return position.get()
  }

  const detail = useLoad(
    async signal => {
      const currentPosition = listPosition ?? (await getCurrentPosition())
      listPosition = undefined
      return retry(() => getRestaurantDetail(rid, currentPosition?.latitude, currentPosition?.longitude, signal), {
        retries: 2,
        delayMs: 1000,
      })
    },
    // refetched on show, because the restaurant may have opened or closed since
    { initialData: preview && toRestaurantDetail(preview), refetchOnShow: true },
  )
  return { listFilter, detail }
}
