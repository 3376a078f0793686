import { t } from '@/locale/translator'

/**
 * Returns an error message if the value of a `PhoneField` has no calling code: that happens if the countries could not
 * be loaded.
 */
export const validateCallingCode = (phone: string) => phone.startsWith(',') && t('commons.chooseCallingCode')
