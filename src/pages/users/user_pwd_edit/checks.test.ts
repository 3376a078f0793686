import { expect, test } from 'vitest'
import { firstFault } from '@/utils/form/checks'
import { changeChecks, maskPhone } from './checks'

test.each([
  ['', 'changePassword.enterNewPassword'],
  ['abc_1', 'changePassword.passwordValidation'],
  ['1abcdef', 'changePassword.passwordValidation'],
  ['abc-def', 'changePassword.passwordValidation'],
  ['a234567890123456789', 'changePassword.passwordValidation'],
  ['abc_12', undefined],
  ['a23456789012345678', undefined],
])('the new password %j: %s', (password, fault) => {
  expect(firstFault(changeChecks({ password, repeated: password, captcha: '123456' }, 'salt'))).toBe(fault)
})

test('a phone is shown without its middle', () => {
  expect(['13800138000', '12345', ''].map(maskPhone)).toEqual(['138****8000', '123****', ''])
})
