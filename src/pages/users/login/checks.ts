import { detectAuthType, isValidAuthIdentifier } from '@/utils/form/authIdentifier'
import type { Check } from '@/utils/form/checks'

export interface SignInForm {
  account: string
  phoneCode: string
  captcha: string
  password: string
  isAgreed: boolean
}

type Account = Pick<SignInForm, 'account' | 'phoneCode'>

const noCallingCode = ({ account, phoneCode }: Account): Check => [detectAuthType(account) === 'phone' && !phoneCode, 'login.selectAreaCode']

export const accountChecks = (form: Account): Check[] => [noCallingCode(form), [!isValidAuthIdentifier(form.account), 'login.enterValidPhoneNumber']]

export const codeChecks = (form: SignInForm): Check[] => [
  ...accountChecks(form),
  [!form.captcha, 'login.enterVerificationCode'],
  [!/^\w+$/.test(form.captcha), 'login.enterValidVerificationCode'],
  [!form.isAgreed, 'register.agreeToTermsTip'],
]

export const continueChecks = (form: Account): Check[] => [noCallingCode(form), [!form.account.trim(), 'login.enterAccount'], ...accountChecks(form)]

/** The account was found already. */
export const passwordChecks = (form: SignInForm): Check[] => [
  [!form.password, 'login.enterPassword'],
  [!form.isAgreed, 'register.agreeToTermsTip'],
]
