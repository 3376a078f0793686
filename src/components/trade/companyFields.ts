import { computed } from 'vue'
import { t } from '@/locale/translator'
import { showModal } from '@/utils/screen/dialogs'
import { isolateBidi } from '@/utils/text/words'

/**
 * Returns the error message for the registration number of a company in any country, or an empty string if it is valid.
 */
export function validateBrn(brn: string) {
  const typed = brn.trim()
  if (!typed) return t('buyerEdit.brnRequired')
  return /^[\dA-Z\-./]{5,20}$/i.test(typed) ? '' : t('buyerEdit.brnInvalidGlobal')
}

/** Returns the options for a company's founding year, newest first. */
export function getFoundingYears() {
  const currentYear = new Date().getFullYear()
  return Array.from({ length: currentYear - 1979 }, (_, yearsAgo) => String(currentYear - yearsAgo)).map(year => ({
    value: year,
    title: year,
  }))
}

/** Asks the user whether the new calling code is also right for the other phone number of the form. */
const confirmSharedCode = (code: string, previousCode: string) =>
  showModal({
    title: t('buyerEdit.whichCode'),
    content: t('buyerEdit.sharedCode'),
    confirmText: isolateBidi(`+${code}`),
    cancelText: isolateBidi(`+${previousCode}`),
  })

/**
 * Returns a model for `PhoneField` that reads and writes a phone number of a form. If the form has a second number with
 * the same calling code, pass its field as `other`.
 */
export const createPhoneModel = <K extends string>(form: Record<K | 'phoneCode', string>, field: K, other?: K) =>
  computed({
    get: () => (form.phoneCode || form[field] ? `${form.phoneCode},${form[field]}` : ''),
    async set(joined: string) {
      const [code = '', number = ''] = joined.split(',')
      if (other && form[other] && form.phoneCode && code !== form.phoneCode) {
        // the user has left the app while typing the number, and can answer once it is complete
        if (document.visibilityState === 'hidden') return
        if (!code || !(await confirmSharedCode(code, form.phoneCode))) return
      }
      Object.assign(form, { phoneCode: code, [field]: number })
    },
  })
