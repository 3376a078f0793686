import { computed } from 'vue'
import { t } from '@/locale/translator'
import { showModal } from '@/utils/screen/dialogs'
import { isolateBidi } from '@/utils/text/words'

/** What is wrong with a registration number, wherever the company is at home. */
export function validateBrn(brn: string) {
  const typed = brn.trim()
  if (!typed) return t('buyerEdit.brnRequired')
  return /^[\dA-Z\-./]{5,20}$/i.test(typed) ? '' : t('buyerEdit.brnInvalidGlobal')
}

/** The years in which a company can have been founded, the newest first. */
export function getFoundingYears() {
  const now = new Date().getFullYear()
  return Array.from({ length: now - 1979 }, (_, ago) => String(now - ago)).map(year => ({ value: year, title: year }))
}

/** Whether the calling code of one number may become that of the other one, too. */
const mayShare = (code: string, before: string) =>
  showModal({ title: t('buyerEdit.whichCode'), content: t('buyerEdit.sharedCode'), confirmText: isolateBidi(`+${code}`), cancelText: isolateBidi(`+${before}`) })

/** One number of a form, for a `PhoneField`, behind the calling code that it shares with the `other` one. */
export const createPhoneModel = <K extends string>(form: Record<K | 'phoneCode', string>, field: K, other?: K) =>
  computed({
    get: () => (form.phoneCode || form[field] ? `${form.phoneCode},${form[field]}` : ''),
    async set(joined: string) {
      const [code = '', number = ''] = joined.split(',')
      if (other && form[other] && form.phoneCode && code !== form.phoneCode && !(code && (await mayShare(code, form.phoneCode)))) return
      Object.assign(form, { phoneCode: code, [field]: number })
    },
  })
