import { ref, type Ref } from 'vue'
import { country, type CountryRecord } from '@/api/country'
import { readRecord, storage } from '@/utils/storage/cache'
import { useEvent } from '@/utils/screen/events'
import { onPageShow } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'

const getStoredCountry = () => storage.getItem('DEFAULT_COUNTRY')

/** Returns the initial calling code of a form: that of the stored country. */
export const getDefaultCallingCode = () => readRecord('DEFAULT_COUNTRY', country)?.phoneCode ?? ''

/**
 * Manages the calling code of a phone number, typed or picked from the list. The home screen may store the nearest country
 * at any time, which does not change a code that is already shown.
 */
export function useCallingCode(phoneCode: Ref<string>, list: '/pages/public/phone_code_list/index' | '/pages/users/area_code/index') {
  const storedCountry = readRecord('DEFAULT_COUNTRY', country)
  const flag = ref(storedCountry?.phoneCode === phoneCode.value ? storedCountry.flagUrl : '')
  function take(chosen?: CountryRecord) {
    if (!chosen) return
    phoneCode.value = chosen.phoneCode
    flag.value = chosen.flagUrl
  }

  let previousCountry: string | null = ''
  let isListOpened = false
  onPageShow(() => {
    if (isListOpened && getStoredCountry() !== previousCountry) take(readRecord('DEFAULT_COUNTRY', country))
    isListOpened = false
  })
  // picking the stored country again changes no stored value, but must still replace a typed code
  useEvent('selectedItem', ({ type, data }) => type ?? take(data))

  function choose() {
    previousCountry = getStoredCountry()
    isListOpened = true
    openPage(list)
  }
  return { flag, take, choose }
}
