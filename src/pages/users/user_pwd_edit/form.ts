import { t } from '@/locale/translator'

/** Begins with a letter; letters, digits and underscores, 6 to 18 in all. */
const PASSWORD = /^[a-z]\w{5,17}$/i

export const freshForm = () => ({ password: '', repeated: '', captcha: '' })

export const faultsOf = ({ password, repeated, captcha }: ReturnType<typeof freshForm>, salt: string) => ({
  password: !password ? t('changePassword.enterNewPassword') : !PASSWORD.test(password) && t('changePassword.passwordValidation'),
  repeated: password !== repeated && t('changePassword.passwordMismatch'),
  // without a salt no code was asked for yet
  captcha: (!captcha || !salt) && t('changePassword.enterCaptcha'),
})

/** The phone without its middle: its owner knows it all the same. */
export const maskPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(7)}`
