import { expect, test } from 'vitest'
import { getEmptyCodeInput, deletePreviousDigit, extractVerificationCode, enterDigits } from './verificationCode'

const fillBoxes = (code: string) => enterDigits(getEmptyCodeInput(), 0, code)

test('a typed digit fills its own box, and pasted digits fill the boxes from the first one on', () => {
  expect(fillBoxes('12-34 56')).toEqual({ digits: [...'123456'], focusedIndex: 5 })
  expect(enterDigits(fillBoxes('123456'), 4, '98')).toEqual({ digits: [...'983456'], focusedIndex: 1 })
  expect(enterDigits(fillBoxes('123456'), 0, '9')).toEqual({ digits: ['9', '', '', '', '', ''], focusedIndex: 1 })
  expect(enterDigits(fillBoxes('123456'), 3, '9')).toEqual({ digits: [...'123956'], focusedIndex: 4 })
  expect(enterDigits(fillBoxes('12'), 2, '3')).toEqual({ digits: ['1', '2', '3', '', '', ''], focusedIndex: 3 })
  expect(enterDigits(fillBoxes('12'), 1, 'x')).toEqual({ digits: ['1', '', '', '', '', ''], focusedIndex: 1 })
  expect(deletePreviousDigit(fillBoxes('12'), 2)).toEqual({ digits: ['1', '', '', '', '', ''], focusedIndex: 1 })
})

test.each([
  ['Your Tesmira code is 123456.', '123456'],
  ['【Tesmira】验证码：654321，5分钟内有效', '654321'],
  ['Call 0123456789. Verification code: 246810x', '246810'],
  ['code1357924', '135792'],
  ['Reference 1234567', '234567'],
  ['Only 12345 here', undefined],
])('in the message %j, the verification code is %s', (message, code) => {
  expect(extractVerificationCode(message)).toBe(code)
})
