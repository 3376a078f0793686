import { t } from '@/locale/translator'
import { hasTooManyDigits } from '@/utils/form/authIdentifier'

/**
 * Returns an error message if the value of a `PhoneField` has no calling code, because the countries could not be
 * loaded, or is not a single number: "60,2161 8888 / 8889".
 */
export const validatePhoneFormat = (phone: string) =>
  phone.startsWith(',')
    ? t('commons.chooseCallingCode')
    : (/[^\d\s,-]/.test(phone) || hasTooManyDigits(phone)) && t('supplier.contactPhoneInvalid')

/** Like `validatePhoneFormat`, but also returns an error message if the number has too few digits. */
export function validatePhone(phone: string) {
  const [code = '', number = ''] = phone.split(',')
  // many countries with a calling code of three digits have numbers of only seven
  const minLength = code.length < 3 ? 8 : 7
  return (
    validatePhoneFormat(phone) ||
    (number.length < minLength && t('survey.contact.validationPhone', { count: minLength }))
  )
}
