import { expect, test } from 'vitest'
import { t } from '@/locale/translator'
import { validateForm, maskPhone } from './form'

test.each([
  ['', 'changePassword.enterNewPassword'],
  ['abc_1', 'changePassword.passwordValidation'],
  ['1abcdef', 'changePassword.passwordValidation'],
  ['abc-def', 'changePassword.passwordValidation'],
  ['a234567890123456789', 'changePassword.passwordValidation'],
  ['abc_12', undefined],
  ['a23456789012345678', undefined],
] as const)('the error for the new password %j is %s', (password, errorKey) => {
  expect(validateForm({ password, repeated: password, captcha: '123456' }, 'salt')).toEqual({
    password: errorKey ? t(errorKey) : false,
    repeated: false,
    captcha: false,
  })
})

test('the middle digits of a phone number are hidden', () => {
  expect(['13800138000', '12345', ''].map(maskPhone)).toEqual(['138****8000', '123****', ''])
})

test.each([
  ['', 'salt', 'changePassword.enterCaptcha'],
  ['123456', '', 'accountBind.codeExpiredResend'],
  ['123456', 'salt', undefined],
] as const)('the error for the code %j with the salt %j is %s', (captcha, salt, errorKey) => {
  expect(validateForm({ password: 'abc_12', repeated: 'abc_12', captcha }, salt).captcha).toBe(
    errorKey ? t(errorKey) : false,
  )
})
