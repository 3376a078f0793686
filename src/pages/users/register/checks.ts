import { detectAuthType, isValidAuthIdentifier } from '@/utils/authIdentifier'
import type { Check } from '@/utils/checks'

export const accountChecks = ({ account, phoneCode, isAgreed }: { account: string; phoneCode: string; isAgreed: boolean }): Check[] => [
  [detectAuthType(account) === 'phone' && !phoneCode, 'login.selectAreaCode'],
  [!isValidAuthIdentifier(account), 'login.enterValidPhoneNumber'],
  [!isAgreed, 'register.agreeToTermsTip'],
]

/** Letters and digits, at least one of each. */
const PASSWORD = /^(?=.*[a-z])(?=.*\d)[a-z\d]{6,16}$/i

export const passwordChecks = ({ password, confirmPassword }: { password: string; confirmPassword: string }): Check[] => [
  [!password, 'login.enterPassword'],
  [!PASSWORD.test(password), 'login.passwordTooSimple'],
  [confirmPassword !== password, 'register.passwordMismatch'],
]
