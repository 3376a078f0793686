import { getDefaultCallingCode } from '@/components/account/callingCode'
import { validateAccount } from '@/components/account/validation'
import { t } from '@/locale/translator'
import { isValidPassword } from '@/utils/form/password'

export const getInitialValues = () => ({
  account: '',
  phoneCode: getDefaultCallingCode(),
  isAgreed: false,
  password: '',
  confirmPassword: '',
})

export const validateForm = (
  { account, phoneCode, isAgreed, password, confirmPassword }: ReturnType<typeof getInitialValues>,
  captcha: string,
) => ({
  account: validateAccount({ account, phoneCode }),
  isAgreed: !isAgreed && t('register.agreeToTermsTip'),
  captcha: captcha.length < 6 && t('login.enterVerificationCode'),
  password: !password ? t('login.enterPassword') : !isValidPassword(password) && t('login.passwordTooSimple'),
  confirmPassword: confirmPassword !== password && t('register.passwordMismatch'),
})
