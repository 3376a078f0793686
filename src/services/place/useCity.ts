import { ref } from 'vue'
import { getLocationCity, type CurrentCity } from '@/api/city'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'
import { getUserCurrentCity, isCityFresh, storeAutoCity, translateCityName } from './currentCity'
import { findPosition } from './position'

async function locate() {
  const { latitude, longitude } = await findPosition('city')
  const { data } = await getLocationCity(latitude, longitude)
  if (!(Number(data?.cityId) > 0)) throw new Error('No city there')
  return data!
}

/** The city of a screen: the one last known, else the one where the phone is, else the user is asked. */
export function useCity() {
  const { isVisible: isVisible } = usePage()
  const city = ref<CurrentCity | undefined>(getUserCurrentCity())
  const isUnknown = ref(false)
  /** The screen asks by itself once; whoever comes back without a choice is left in peace. */
  let mayAsk = true
  /** The search under way; nothing while none is. */
  let road: symbol | undefined

  async function find() {
    const mine = (road = Symbol())
    const found = await locate().catch(failure => void console.warn('[City] None found:', failure))
    // repositioned in the meantime
    if (road !== mine) return
    road = undefined
    // or picked
    if (found && !isCityFresh()) storeAutoCity(found)
    city.value = getUserCurrentCity()
    isUnknown.value = !city.value
    if (city.value || !mayAsk || !isVisible.value) return
    mayAsk = false
    openPage('/pages/city_list/index')
  }

  useEvent('repositionCityEvent', () => {
    city.value = road = undefined
    isUnknown.value = false
    mayAsk = true
  })

  return {
    city,
    /** Searched for, and not found. */
    isUnknown,
    /** For each time the screen comes to view. A city that was found long ago stays until there is another. */
    updateCity() {
      city.value = getUserCurrentCity()
      if (!road && !isCityFresh()) void find()
      translateCityName().then(
        () => (city.value = getUserCurrentCity()),
        failure => console.warn('[City] Not named anew:', failure),
      )
    },
  }
}
