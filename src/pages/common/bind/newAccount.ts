import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'
import type { PhoneNumber } from '@/utils/form/phoneRules'

/** Titles of the page by the query value `businessType`. */
export const PAGE_TITLES: Record<string, TextKey> = {
  BIND_EMAIL: 'accountBind.bindEmail',
  BIND_PHONE: 'accountBind.bindPhone',
  MODIFY_EMAIL: 'accountBind.modifyEmail',
  MODIFY_PHONE: 'accountBind.modifyPhone',
  VERIFY_EMAIL: 'accountBind.verifyEmail',
  VERIFY_PHONE: 'accountBind.verifyPhone',
}

/**
 * Returns the type of the account that the user enters; undefined for `VERIFY_…`, where the page only shows the current
 * account.
 */
export const getNewAccountType = (businessType: string) =>
  /^(?:BIND|MODIFY)_(EMAIL|PHONE)$/.exec(businessType)?.[1] as 'EMAIL' | 'PHONE' | undefined

/** Returns the error message, or `false` if the address is valid. */
export const validateEmail = (email: string) =>
  !email ? t('accountBind.pleaseEnterAccount') : !isEmail(email) && t('accountBind.invalidEmailFormat')

/** Returns the error message, or `false` if the number is valid. */
export function validatePhone({ code, number }: PhoneNumber) {
  if (!number) return t('accountBind.pleaseEnterAccount')
  return !code ? t('accountBind.selectCountryCode') : !/^\d{4,16}$/.test(number) && t('accountBind.invalidPhoneFormat')
}
