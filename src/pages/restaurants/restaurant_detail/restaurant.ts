import { ref, shallowRef } from 'vue'
import { getRestaurantDetail, restaurantFilter, type RestaurantDetail, type RestaurantFilter, type RestaurantSummary } from '@/api/restaurant'
import type { Json } from '@/config/stored'
import type { Position } from '@/platform/position'
import { glimpseOf } from '@/services/restaurants/openRestaurant'
import { findPosition } from '@/services/place/position'
import { locationCache, parseRecord } from '@/utils/storage/cache'
import { failureText, wantsSignIn } from '@/utils/server/failure'
import { useTimers } from '@/utils/screen/page'
import { positionOf } from './checkin'

const TEN_MINUTES = 600_000
const ATTEMPTS = 3

/** What the list said is shown until the server has said more. */
const firstView = ({ name, localName, address, image, ...rest }: RestaurantSummary): RestaurantDetail => ({
  ...rest,
  name: { target: name, source: localName },
  address: { target: address, source: address },
  sliderImage: image ? [image] : [],
  phoneNumberList: [],
  businessHourList: [],
})

/** The restaurant of a detail screen, and where the user is. */
export function useRestaurant(rid = '', question = '') {
  const { after } = useTimers()
  const pause = (ms: number) => new Promise<void>(resolve => void after(ms, resolve))

  const where = parseRecord(question as Json<RestaurantFilter>, restaurantFilter) ?? {}
  const position = shallowRef<Position | undefined>(positionOf(where))
  const glimpse = glimpseOf(rid)
  const restaurant = shallowRef(glimpse && firstView(glimpse))
  const isLoaded = ref(false)
  const failure = ref('')

  /** A phone that takes long to find itself does not hold up the restaurant. */
  async function locate() {
    if (position.value) return
    const found = findPosition(TEN_MINUTES, { timeout: 10_000, precise: true }).then(place => (position.value = place))
    await Promise.race([found, pause(1500)])
  }

  async function load() {
    failure.value = ''
    await locate()
    const here = position.value ?? locationCache.getCachedLocation()
    for (let attempt = 1; ; attempt++) {
      try {
        const { data } = await getRestaurantDetail(rid, here?.latitude, here?.longitude)
        restaurant.value = data
        isLoaded.value = true
        return
      } catch (error) {
        console.warn('[Restaurant] Not loaded:', error)
        if (attempt === ATTEMPTS || wantsSignIn(error)) return void (failure.value = failureText(error))
        await pause(1000)
      }
    }
  }

  return { where, position, restaurant, isLoaded, failure, load }
}
