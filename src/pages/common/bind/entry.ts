import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'

/** What the screen is opened for. */
export const TITLES: Record<string, TextKey> = {
  BIND_EMAIL: 'accountBind.bindEmail',
  BIND_PHONE: 'accountBind.bindPhone',
  MODIFY_EMAIL: 'accountBind.modifyEmail',
  MODIFY_PHONE: 'accountBind.modifyPhone',
  VERIFY_EMAIL: 'accountBind.verifyEmail',
  VERIFY_PHONE: 'accountBind.verifyPhone',
}

/** What is entered on it; the two that only verify have nothing to enter. */
export const entryOf = (businessType: string) => /^(?:BIND|MODIFY)_(EMAIL|PHONE)$/.exec(businessType)?.[1] as 'EMAIL' | 'PHONE' | undefined

export function entryFault(entry: 'EMAIL' | 'PHONE' | undefined, newAccount: string, phoneCode: string) {
  if (!newAccount) return t('accountBind.pleaseEnterAccount')
  if (entry === 'EMAIL') return !isEmail(newAccount) && t('accountBind.invalidEmailFormat')
  return !phoneCode ? t('accountBind.selectCountryCode') : newAccount.length < 4 && t('accountBind.invalidPhoneFormat')
}
