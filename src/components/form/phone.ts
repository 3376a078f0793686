import { t } from '@/locale/translator'

/** Of what a `PhoneField` holds: the countries may not have come. */
export const validateCallingCode = (phone: string) => phone.startsWith(',') && t('commons.chooseCallingCode')
