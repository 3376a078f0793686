import { t } from '@/locale/translator'

/** Validates the value of a `PhoneField`: the calling code is missing if the countries could not be loaded. */
export const validateCallingCode = (phone: string) => phone.startsWith(',') && t('commons.chooseCallingCode')
