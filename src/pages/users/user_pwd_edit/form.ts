import { t } from '@/locale/translator'

/** Begins with a letter; letters, digits and underscores, 6 to 18 in all. */
const PASSWORD = /^[a-z]\w{5,17}$/i

export const freshForm = () => ({ password: '', repeated: '', captcha: '' })

export const faultsOf = ({ password, repeated, captcha }: ReturnType<typeof freshForm>, salt: string) => ({
  password: !password ? t('changePassword.enterNewPassword') : !PASSWORD.test(password) && t('changePassword.passwordValidation'),
  repeated: password !== repeated && t('changePassword.passwordMismatch'),
  // the salt is received when a code is requested, so without it no code was sent
  captcha: (!captcha || !salt) && t('changePassword.enterCaptcha'),
})

/** Hides the middle digits of the phone number. */
export const maskPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(7)}`
