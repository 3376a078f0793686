import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'
import type { Phone } from '@/utils/form/phoneRules'

/** Page titles by `businessType`. */
export const TITLES: Record<string, TextKey> = {
  BIND_EMAIL: 'accountBind.bindEmail',
  BIND_PHONE: 'accountBind.bindPhone',
  MODIFY_EMAIL: 'accountBind.modifyEmail',
  MODIFY_PHONE: 'accountBind.modifyPhone',
  VERIFY_EMAIL: 'accountBind.verifyEmail',
  VERIFY_PHONE: 'accountBind.verifyPhone',
}

/** The kind of account to enter; undefined if the page only verifies the current one. */
export const entryOf = (businessType: string) => /^(?:BIND|MODIFY)_(EMAIL|PHONE)$/.exec(businessType)?.[1] as 'EMAIL' | 'PHONE' | undefined

export const emailFault = (email: string) => (!email ? t('accountBind.pleaseEnterAccount') : !isEmail(email) && t('accountBind.invalidEmailFormat'))

export function phoneFault({ code, number }: Phone) {
  if (!number) return t('accountBind.pleaseEnterAccount')
  return !code ? t('accountBind.selectCountryCode') : !/^\d{4,}$/.test(number) && t('accountBind.invalidPhoneFormat')
}
