import { expect, test } from 'vitest'
import { isValidPhoneNumber, parseCount } from './form'

test.each([
  ['', '13800138000', true],
  ['86', '138-0013 8000', true],
  ['86', '12800138000', false],
  ['86', '1380013800', false],
  ['', '0123456789', false],
  ['90', '0532 123 45 67', true],
  ['974', '4455', false],
  ['60', '1234567890123456', false],
  ['60', '', false],
])('with the calling code "%s", the number %j is valid: %s', (callingCode, phone, isValid) => {
  expect(isValidPhoneNumber(callingCode, phone)).toBe(isValid)
})

test.each([
  ['٤٠ people', '40'],
  ['about 1,000', '1000'],
  ['500+', '500'],
  ['50-100', ''],
  ['50至100', ''],
])('the number of employees %j is sent as %j', (typed, count) => expect(parseCount(typed)).toBe(count))
