import { t } from '@/locale/translator'

/**
 * Returns an error message if the value of a `PhoneField` has no calling code: that happens if the countries could not
 * be loaded.
 */
export const validateCallingCode = (phone: string) => phone.startsWith(',') && t('commons.chooseCallingCode')

/** Returns an error message if the value of a `PhoneField` has no calling code or too few digits. */
export function validatePhone(phone: string) {
  const [code = '', number = ''] = phone.split(',')
  // many countries with a calling code of three digits have numbers of only seven
  const minLength = code.length < 3 ? 8 : 7
  return validateCallingCode(phone) || (number.length < minLength && t('survey.contact.validationPhone'))
}
