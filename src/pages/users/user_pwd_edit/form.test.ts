import { expect, test } from 'vitest'
import { t } from '@/locale/translator'
import { faultsOf, maskPhone } from './form'

test.each([
  ['', 'changePassword.enterNewPassword'],
  ['abc_1', 'changePassword.passwordValidation'],
  ['1abcdef', 'changePassword.passwordValidation'],
  ['abc-def', 'changePassword.passwordValidation'],
  ['a234567890123456789', 'changePassword.passwordValidation'],
  ['abc_12', undefined],
  ['a23456789012345678', undefined],
] as const)('the new password %j: %s', (password, fault) => {
  expect(faultsOf({ password, repeated: password, captcha: '123456' }, 'salt')).toEqual({ password: fault ? t(fault) : false, repeated: false, captcha: false })
})

test('a phone is shown without its middle', () => {
  expect(['13800138000', '12345', ''].map(maskPhone)).toEqual(['138****8000', '123****', ''])
})
