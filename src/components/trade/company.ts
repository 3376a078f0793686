import { computed } from 'vue'
import { t } from '@/locale/translator'
import { showModal } from '@/utils/screen/dialogs'
import { isolateBidi } from '@/utils/text/words'

/** Returns the error message for a company registration number from any country, or an empty string if it is valid. */
export function validateBrn(brn: string) {
  const typed = brn.trim()
  if (!typed) return t('buyerEdit.brnRequired')
  return /^[\dA-Z\-./]{5,20}$/i.test(typed) ? '' : t('buyerEdit.brnInvalidGlobal')
}

/** Returns the options for a company's founding year, newest first. */
export function getFoundingYears() {
  const now = new Date().getFullYear()
  return Array.from({ length: now - 1979 }, (_, ago) => String(now - ago)).map(year => ({ value: year, title: year }))
}

/** Shows a dialog to confirm that both numbers get the new calling code. */
const confirmSharedCode = (code: string, previousCode: string) =>
  showModal({ title: t('buyerEdit.whichCode'), content: t('buyerEdit.sharedCode'), confirmText: isolateBidi(`+${code}`), cancelText: isolateBidi(`+${previousCode}`) })

/** Returns the `PhoneField` model of one phone number in a form; the number in `other` has the same calling code. */
export const createPhoneModel = <K extends string>(form: Record<K | 'phoneCode', string>, field: K, other?: K) =>
  computed({
    get: () => (form.phoneCode || form[field] ? `${form.phoneCode},${form[field]}` : ''),
    async set(joined: string) {
      const [code = '', number = ''] = joined.split(',')
      if (other && form[other] && form.phoneCode && code !== form.phoneCode && !(code && (await confirmSharedCode(code, form.phoneCode)))) return
      Object.assign(form, { phoneCode: code, [field]: number })
    },
  })
