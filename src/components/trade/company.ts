import { computed } from 'vue'
import { t } from '@/locale/translator'

/** What is wrong with a registration number, wherever the company is at home. */
export function brnRefusal(brn: string) {
  const typed = brn.trim()
  if (!typed) return t('buyerEdit.brnRequired')
  return /^[\dA-Z\-./]{5,20}$/i.test(typed) ? '' : t('buyerEdit.brnInvalidGlobal')
}

/** The years in which a company can have been founded, the newest first. */
export function foundingYears() {
  const now = new Date().getFullYear()
  return Array.from({ length: now - 1979 }, (_, ago) => String(now - ago)).map(year => ({ value: year, title: year }))
}

/** One number of a form, for a `PhoneField`, behind the calling code that all its numbers share. */
export const phoneIn = <K extends string>(form: Record<K | 'phoneCode', string>, field: K) =>
  computed({
    get: () => (form.phoneCode || form[field] ? `${form.phoneCode},${form[field]}` : ''),
    set(joined: string) {
      const [code = '', number = ''] = joined.split(',')
      Object.assign(form, { phoneCode: code, [field]: number })
    },
  })
