import { detectAuthType, isValidAuthIdentifier } from '@/utils/form/authIdentifier'
import type { Check } from '@/utils/form/checks'
import { isSoundPassword } from '@/utils/form/password'

export const accountChecks = ({ account, phoneCode, isAgreed }: { account: string; phoneCode: string; isAgreed: boolean }): Check[] => [
  [detectAuthType(account) === 'phone' && !phoneCode, 'login.selectAreaCode'],
  [!isValidAuthIdentifier(account), 'login.enterValidPhoneNumber'],
  [!isAgreed, 'register.agreeToTermsTip'],
]

export const passwordChecks = ({ password, confirmPassword }: { password: string; confirmPassword: string }): Check[] => [
  [!password, 'login.enterPassword'],
  [!isSoundPassword(password), 'login.passwordTooSimple'],
  [confirmPassword !== password, 'register.passwordMismatch'],
]
