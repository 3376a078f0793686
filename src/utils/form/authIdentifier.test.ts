import { expect, test } from 'vitest'
import { normalizeIdentifier, toLatinDigits, detectAuthType, isValidAuthIdentifier } from './authIdentifier'

test.each([
  ['', 'email', false],
  ['123', 'phone', false],
  ['012-345 6789', 'phone', true],
  ['+60 12345678', 'phone', false],
  ['(0176) 123/45.67', 'phone', false],
  ['\u202a0176–123‑4567\u202c', 'phone', false],
  ['1234567890123456', 'phone', false],
  ['12a', 'email', false],
  [' amina@tesmira.example ', 'email', true],
  ['amina@tesmira', 'email', false],
  ['ami na@tesmira.example', 'email', false],
])('%j is detected as %s', (text, type, valid) => {
  expect([detectAuthType(text), isValidAuthIdentifier(text)]).toEqual([type, valid])
})

test('phone numbers are normalized to Latin digits without separators', () => {
  expect(normalizeIdentifier(toLatinDigits('٠١٢-۳۴۵ ६৭８9'))).toBe('0123456789')
})
