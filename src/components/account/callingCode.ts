import { ref, type Ref } from 'vue'
import { countrySchema, type CountryRecord } from '@/api/country'
import { readRecord, storage } from '@/utils/storage/cache'
import { useEvent } from '@/utils/screen/events'
import { onPageShow } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'

const getStoredCountry = () => storage.getItem('DEFAULT_COUNTRY')

/**
 * Returns the initial calling code for a form: that of the stored default country, or an empty string if there is none.
 */
export const getDefaultCallingCode = () => readRecord('DEFAULT_COUNTRY', countrySchema)?.phoneCode ?? ''

/**
 * The calling code of a phone number in a form: `choose` opens the list of countries, `flag` is the URL of the flag.
 * The stored default country is the one that the user selected last in such a list, until the home screen replaces it
 * with the nearest one; a code that is already shown stays.
 */
export function useCallingCode(
  phoneCode: Ref<string>,
  list: '/pages/public/phone_code_list/index' | '/pages/users/area_code/index',
) {
  const storedCountry = readRecord('DEFAULT_COUNTRY', countrySchema)
  const flag = ref(storedCountry?.phoneCode === phoneCode.value ? storedCountry.flagUrl : '')
  function setCountry(newCountry?: CountryRecord) {
    if (!newCountry) return
    phoneCode.value = newCountry.phoneCode
    flag.value = newCountry.flagUrl
  }

  let previousCountry: string | null = ''
  let isListOpened = false
  onPageShow(() => {
    if (isListOpened && getStoredCountry() !== previousCountry) setCountry(readRecord('DEFAULT_COUNTRY', countrySchema))
    isListOpened = false
  })
  // selecting the country that is already stored does not change the stored value, but must still replace a typed code
  useEvent('selectedItem', ({ type, data }) => type ?? setCountry(data))

  function choose() {
    previousCountry = getStoredCountry()
    isListOpened = true
    openPage(list)
  }
  return { flag, setCountry, choose }
}
