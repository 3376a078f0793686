import type { Check } from '@/utils/form/checks'

/** Begins with a letter; letters, digits and underscores, 6 to 18 in all. */
const PASSWORD = /^[a-z]\w{5,17}$/i

export const changeChecks = ({ password, repeated, captcha }: { password: string; repeated: string; captcha: string }, salt: string): Check[] => [
  [!password, 'changePassword.enterNewPassword'],
  [!PASSWORD.test(password), 'changePassword.passwordValidation'],
  [password !== repeated, 'changePassword.passwordMismatch'],
  // without a salt no code was asked for yet
  [!captcha || !salt, 'changePassword.enterCaptcha'],
]

/** The phone without its middle: its owner knows it all the same. */
export const maskPhone = (phone = '') => phone && `${phone.slice(0, 3)}****${phone.slice(7)}`
