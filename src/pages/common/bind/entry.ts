import type { TextKey } from '@/locale/english'
import { isEmail } from '@/utils/form/authIdentifier'
import type { Check } from '@/utils/form/checks'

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

export const entryChecks = (entry: 'EMAIL' | 'PHONE' | undefined, newAccount: string, phoneCode: string): Check[] => [
  [!newAccount, 'accountBind.pleaseEnterAccount'],
  [entry === 'EMAIL' && !isEmail(newAccount), 'accountBind.invalidEmailFormat'],
  [entry === 'PHONE' && !phoneCode, 'accountBind.selectCountryCode'],
  [entry === 'PHONE' && newAccount.length < 4, 'accountBind.invalidPhoneFormat'],
]
