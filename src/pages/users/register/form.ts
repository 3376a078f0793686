import { usualCode } from '@/components/account/chosenCountry'
import { accountFault } from '@/components/account/faults'
import { t } from '@/locale/translator'
import { isSoundPassword } from '@/utils/form/password'

export const freshForm = () => ({ account: '', phoneCode: usualCode(), isAgreed: false, password: '', confirmPassword: '' })

export const faultsOf = ({ account, phoneCode, isAgreed, password, confirmPassword }: ReturnType<typeof freshForm>, captcha: string) => ({
  account: accountFault({ account, phoneCode }),
  isAgreed: !isAgreed && t('register.agreeToTermsTip'),
  captcha: captcha.length < 6 && t('login.enterVerificationCode'),
  password: !password ? t('login.enterPassword') : !isSoundPassword(password) && t('login.passwordTooSimple'),
  confirmPassword: confirmPassword !== password && t('register.passwordMismatch'),
})
