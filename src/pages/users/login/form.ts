import { accountFault, isCode } from '@/components/account/faults'
import { usualCode } from '@/components/account/chosenCountry'
import { t } from '@/locale/translator'

export const freshForm = () => ({ account: '', phoneCode: usualCode(), captcha: '', password: '', isAgreed: false })

/** Each of the two ways in needs some of the fields. */
export const faultsOf = ({ account, phoneCode, captcha, password, isAgreed }: ReturnType<typeof freshForm>, withPassword: boolean) => ({
  account: withPassword && !account.trim() ? t('login.enterAccount') : accountFault({ account, phoneCode }),
  captcha: !captcha ? t('login.enterVerificationCode') : !isCode(captcha) && t('login.enterValidVerificationCode'),
  password: !password && t('login.enterPassword'),
  isAgreed: !isAgreed && t('register.agreeToTermsTip'),
})
