import { ref } from 'vue'
import { getLocationCity, type CurrentCity } from '@/api/city'
import { t } from '@/locale/translator'
import { openAppSettings } from '@/platform/opener'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { openPage, type OpenPage } from '@/utils/screen/pageStack'
import { getUserCurrentCity, isCityFresh, storeAutoCity, translateCityName } from './currentCity'
import { findPosition, getLastPosition } from './position'

async function fetchCityAtPosition() {
  const { latitude, longitude } = await findPosition('city')
  const { data } = await getLocationCity(latitude, longitude)
  if (!(Number(data?.cityId) > 0)) throw new Error('No city there')
  return data!
}

/** Tells the user that the phone was not located, and offers to open the settings. */
export async function explainMissingPosition() {
  if (await showModal({ content: t('homeIndex.locationFailedMessage'), confirmText: t('homeIndex.goToSettings') }))
    await openAppSettings()
}

/**
 * The pages that have opened the city list. It opens automatically only once, so that users can return without
 * selecting a city. Signing in or changing the language creates the screen of a page anew, but does not ask again.
 */
const pagesThatAsked = new WeakSet<OpenPage>()

/**
 * Provides the current city of the restaurant finder: the stored one, or the one at the phone's position. If there is
 * neither, opens the city list.
 */
export function useCity() {
  const { page, isVisible } = usePage()
  const city = ref<CurrentCity | undefined>(getUserCurrentCity())
  const isUnknown = ref(false)
  /** Whether the user has asked on this page for the phone to be located, and must be told if that fails. */
  let hasRepositioned = false
  /** Identifies the search in progress. */
  let currentSearch: symbol | undefined

  async function findCity() {
    const search = (currentSearch = Symbol())
    const foundCity = await fetchCityAtPosition().catch(error => void console.warn('[City] None found:', error))
    // `repositionCityEvent` has cancelled this search
    if (currentSearch !== search) return
    currentSearch = undefined
    // the user may have selected a city meanwhile
    if (foundCity && !isCityFresh()) storeAutoCity(foundCity)
    city.value = getUserCurrentCity()
    isUnknown.value = !city.value
    if (city.value || pagesThatAsked.has(page) || !isVisible.value) return
    pagesThatAsked.add(page)
    // the user comes from the city list: opening it again would not say why there is no city
    if (hasRepositioned) {
      if (!getLastPosition('city')) return explainMissingPosition()
      showToast(t('homeIndex.locationFailed'))
    }
    openPage('/pages/city_list/index')
  }

  useEvent('repositionCityEvent', () => {
    city.value = currentSearch = undefined
    isUnknown.value = false
    hasRepositioned = isVisible.value
    if (hasRepositioned) pagesThatAsked.delete(page)
  })

  return {
    city,
    /** Whether the search has ended without a city. */
    isUnknown,
    /** Call whenever the screen is shown. An outdated city is kept until a new one has been found. */
    updateCity() {
      city.value = getUserCurrentCity()
      if (!currentSearch && !isCityFresh()) void findCity()
      translateCityName().then(
        () => (city.value = getUserCurrentCity()),
        error => console.warn('[City] Not named anew:', error),
      )
    },
  }
}
