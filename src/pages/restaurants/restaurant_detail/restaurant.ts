import { ref, shallowRef } from 'vue'
import { getRestaurantDetail, restaurantFilter, type RestaurantDetail, type RestaurantFilter, type RestaurantSummary } from '@/api/restaurant'
import type { Json } from '@/config/stored'
import { glimpseOf } from '@/services/restaurants/openRestaurant'
import { findPosition, lastPosition } from '@/services/place/position'
import { parseRecord } from '@/utils/storage/cache'
import { failureText, wantsSignIn } from '@/utils/server/failure'
import { useTimers } from '@/utils/screen/page'
import { positionOf } from './checkin'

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
  const glimpse = glimpseOf(rid)
  const restaurant = shallowRef(glimpse && firstView(glimpse))
  const isLoaded = ref(false)
  const failure = ref('')

  async function locate() {
    const known = positionOf(where)
    if (known) return known
    const found = findPosition('distance').catch(error => console.warn('[Restaurant] No new position:', error))
    // a phone that takes long to find itself does not hold up the restaurant
    return (await Promise.race([found, pause(1500)])) ?? lastPosition()
  }

  async function load() {
    failure.value = ''
    const here = await locate()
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

  return { where, restaurant, isLoaded, failure, load }
}
