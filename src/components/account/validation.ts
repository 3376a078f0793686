import { t } from '@/locale/translator'
import { isValidAuthIdentifier } from '@/utils/form/authIdentifier'
import { parseAccount } from '@/utils/form/phoneRules'

/** What `AccountField` holds: a phone needs its calling code, too. */
export function validateAccount(typed: { account: string; phoneCode: string }) {
  const { isPhone, account, phoneCode } = parseAccount(typed)
  if (isPhone && !phoneCode) return t('login.selectAreaCode')
  return !isValidAuthIdentifier(account) && t('login.enterValidPhoneNumber')
}

export const isVerificationCode = (typed: string) => /^\w+$/.test(typed)

/** A mobile number of mainland China, the only ones that the older calls know. */
export const isChineseMobile = (phone: string) => /^1[3-9]\d{9}$/.test(phone)
