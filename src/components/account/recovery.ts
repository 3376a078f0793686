import type { Check } from '@/utils/form/checks'
import { isSoundPassword } from '@/utils/form/password'

/** A mobile number of mainland China, the only ones that these calls know. */
export const isChineseMobile = (phone: string) => /^1[3-9]\d{9}$/.test(phone)

export const phoneChecks = (phone: string): Check[] => [
  [!phone, 'retrievePassword.enterPhone'],
  [!isChineseMobile(phone), 'retrievePassword.validPhone'],
]

export const codeChecks = ({ phone, captcha }: { phone: string; captcha: string }): Check[] => [
  ...phoneChecks(phone),
  [!captcha, 'retrievePassword.enterCaptcha'],
]

export const passwordChecks = ({ captcha, password }: { captcha: string; password: string }): Check[] => [
  [!/^\w+$/.test(captcha), 'retrievePassword.validCaptcha'],
  [!password, 'retrievePassword.enterPassword'],
  [!isSoundPassword(password), 'retrievePassword.simplePassword'],
]
