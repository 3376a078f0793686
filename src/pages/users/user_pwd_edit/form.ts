import { t } from '@/locale/translator'

/** 6 to 18 letters, digits and underscores, beginning with a letter. */
const PASSWORD_PATTERN = /^[a-z]\w{5,17}$/i

export const getInitialValues = () => ({ password: '', repeated: '', captcha: '' })

export const validateForm = ({ password, repeated, captcha }: ReturnType<typeof getInitialValues>, salt: string) => ({
  password: !password
    ? t('changePassword.enterNewPassword')
    : !PASSWORD_PATTERN.test(password) && t('changePassword.passwordValidation'),
  repeated: password !== repeated && t('changePassword.passwordMismatch'),
  // the salt comes with each new code and is lost when the page is closed
  captcha: !captcha ? t('changePassword.enterCaptcha') : !salt && t('accountBind.codeExpiredResend'),
})

/** Replaces the middle digits of a phone number by "****". */
export const maskPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(7)}`
