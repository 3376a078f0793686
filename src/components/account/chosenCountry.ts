import { ref, type Ref } from 'vue'
import { readRecord, storage } from '@/utils/cache'
import { onPageShow } from '@/utils/page'

/**
 * Takes over the calling code of the country that the user chose, each time that they choose another: a code
 * that was typed stays otherwise. The answer is the country's flag.
 */
export function useChosenCountry(phoneCode: Ref<string>) {
  const flag = ref('')
  let taken: string | null = ''
  onPageShow(() => {
    const chosen = storage.getItem('DEFAULT_COUNTRY')
    const country = readRecord('DEFAULT_COUNTRY')
    if (!country || chosen === taken) return
    taken = chosen
    phoneCode.value = country.phoneCode ?? ''
    flag.value = country.flagUrl
  })
  return flag
}
