import { validateAccount, isVerificationCode } from '@/components/account/validation'
import { getDefaultCallingCode } from '@/components/account/callingCode'
import { t } from '@/locale/translator'

export const getInitialValues = () => ({
  account: '',
  phoneCode: getDefaultCallingCode(),
  captcha: '',
  password: '',
  isAgreed: false,
})

/** Returns the errors of all fields. Each sign-in method validates only the fields it uses. */
export const validateForm = (
  { account, phoneCode, captcha, password, isAgreed }: ReturnType<typeof getInitialValues>,
  isPasswordSignIn: boolean,
) => ({
  account: isPasswordSignIn && !account.trim() ? t('login.enterAccount') : validateAccount({ account, phoneCode }),
  captcha: !captcha
    ? t('login.enterVerificationCode')
    : !isVerificationCode(captcha) && t('login.enterValidVerificationCode'),
  password: !password && t('login.enterPassword'),
  isAgreed: !isAgreed && t('register.agreeToTermsTip'),
})
