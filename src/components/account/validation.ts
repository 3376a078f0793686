import { t } from '@/locale/translator'
import { isValidAuthIdentifier } from '@/utils/form/authIdentifier'
import { parseAccount, type ParsedPhone } from '@/utils/form/phoneRules'

/**
 * Returns the error message for the value of an `AccountField`, or false if it is valid. A phone number also needs a
 * calling code.
 */
export function validateAccount(typed: { account: string; phoneCode: string }) {
  const { isPhone, account, phoneCode } = parseAccount(typed)
  if (isPhone && !phoneCode) return t('login.selectAreaCode')
  return !isValidAuthIdentifier(account) && t('login.enterValidPhoneNumber')
}

/** Whether a text could be a verification code, which may contain letters and have any length. */
export const isVerificationCode = (typed: string) => /^\w+$/.test(typed)

/** Whether this is a mobile number of mainland China, the only kind that the older API endpoints accept. */
export const isChineseMobile = ({ code, domesticNumber }: ParsedPhone) =>
  // without its leading 0, the German number 0176 12345678 would look like a Chinese one
  code === '86' && /^1[3-9]\d{9}$/.test(domesticNumber)
