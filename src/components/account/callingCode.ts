import { ref, type Ref } from 'vue'
import { country, type CountryRecord } from '@/api/country'
import { readRecord, storage } from '@/utils/storage/cache'
import { useEvent } from '@/utils/screen/events'
import { onPageShow } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'

const stored = () => storage.getItem('DEFAULT_COUNTRY')

/** The calling code that a form begins with: that of the stored country. */
export const getDefaultCallingCode = () => readRecord('DEFAULT_COUNTRY', country)?.phoneCode ?? ''

/**
 * The calling code before a phone number, as the user types it or picks it in the list. Home stores the nearest
 * country whenever it learns it: that changes no code that stands here already.
 */
export function useCallingCode(phoneCode: Ref<string>, list: '/pages/public/phone_code_list/index' | '/pages/users/area_code/index') {
  const usual = readRecord('DEFAULT_COUNTRY', country)
  const flag = ref(usual?.phoneCode === phoneCode.value ? usual.flagUrl : '')
  function take(chosen?: CountryRecord) {
    if (!chosen) return
    phoneCode.value = chosen.phoneCode
    flag.value = chosen.flagUrl
  }

  let before: string | null = ''
  let isAsked = false
  onPageShow(() => {
    if (isAsked && stored() !== before) take(readRecord('DEFAULT_COUNTRY', country))
    isAsked = false
  })
  // the country that is stored already may be picked again, in place of a code that was typed
  useEvent('selectedItem', ({ type, data }) => type ?? take(data))

  function choose() {
    before = stored()
    isAsked = true
    openPage(list)
  }
  return { flag, take, choose }
}
