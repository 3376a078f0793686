import { t } from '@/locale/translator'
import { detectAuthType, isValidAuthIdentifier } from '@/utils/form/authIdentifier'

/** What `AccountField` holds: a phone needs its calling code, too. */
export function accountFault({ account, phoneCode }: { account: string; phoneCode: string }) {
  if (detectAuthType(account) === 'phone' && !phoneCode) return t('login.selectAreaCode')
  return !isValidAuthIdentifier(account) && t('login.enterValidPhoneNumber')
}

export const isCode = (typed: string) => /^\w+$/.test(typed)

/** A mobile number of mainland China, the only ones that the older calls know. */
export const isChineseMobile = (phone: string) => /^1[3-9]\d{9}$/.test(phone)
