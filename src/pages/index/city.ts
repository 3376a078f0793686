import { computed, ref } from 'vue'
import { getLocationCity, type CurrentCity } from '@/api/city'
import { CACHE_DURATIONS } from '@/config/stored'
import { t } from '@/locale/translator'
import { getUserCurrentCity, getUserSelectedCity, keepAutoCity } from '@/services/place/currentCity'
import { fixPosition } from '@/services/place/position'
import { locationCache } from '@/utils/storage/cache'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'

/** The restaurants of this city stand in while none is known. */
const FIRST_CITY = 2

/** Home's city: the stored one while it is fresh, else the one at the phone's position, else the user is asked. */
export function useCity() {
  const { isOnView } = usePage()
  const city = ref<CurrentCity | undefined>(getUserCurrentCity())
  const unknown = ref(false)
  /** Home asks by itself once; whoever comes back without a choice is left in peace. */
  let mayAsk = true
  /** The search under way; nothing while none is. */
  let road: symbol | undefined

  async function locate() {
    const cached = locationCache.isLocationExpired(CACHE_DURATIONS.LOCATION) ? null : locationCache.getCachedLocation()
    const { latitude, longitude } = cached ?? (await fixPosition({ timeout: 10_000 }))
    const { data } = await getLocationCity(latitude, longitude)
    if (!data) throw new Error('No city there')
    return data
  }

  async function find() {
    const mine = (road = Symbol())
    const [found, failure] = await locate().then(
      data => [data],
      error => [undefined, error],
    )
    // repositioned in the meantime
    if (road !== mine) return
    road = undefined
    // the user has picked one
    if (getUserSelectedCity()) return
    if (found) {
      keepAutoCity(found)
      city.value = found
      return
    }
    console.warn('[Home] No city found:', failure)
    unknown.value = true
    if (!mayAsk || !isOnView.value) return
    mayAsk = false
    openPage('/pages/city_list/index')
  }

  useEvent('repositionCityEvent', () => {
    city.value = road = undefined
    unknown.value = false
    mayAsk = true
  })

  return {
    cityId: computed(() => city.value?.cityId ?? FIRST_CITY),
    cityName: computed(() => city.value?.userLangCityName ?? t(unknown.value ? 'homeIndex.unKnownCity' : 'homeIndex.locating')),
    decide() {
      const known = getUserCurrentCity()
      if (known) city.value = known
      else if (!road) void find()
    },
  }
}
