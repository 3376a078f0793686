import { expect, test } from 'vitest'
import { emptyBoxes, eraseBefore, extractVerificationCode, typeInto } from './code'

const filled = (code: string) => typeInto(emptyBoxes(), 0, code)

test('digits find their boxes, typed one by one or all at once', () => {
  expect(filled('12-34 56')).toEqual({ digits: [...'123456'], current: 5 })
  expect(typeInto(filled('123456'), 4, '98')).toEqual({ digits: [...'983456'], current: 1 })
  expect(typeInto(filled('123456'), 0, '9')).toEqual({ digits: ['9', '', '', '', '', ''], current: 1 })
  expect(typeInto(filled('123456'), 3, '9')).toEqual({ digits: [...'123956'], current: 4 })
  expect(typeInto(filled('12'), 2, '3')).toEqual({ digits: ['1', '2', '3', '', '', ''], current: 3 })
  expect(typeInto(filled('12'), 1, 'x')).toEqual({ digits: ['1', '', '', '', '', ''], current: 1 })
  expect(eraseBefore(filled('12'), 2)).toEqual({ digits: ['1', '', '', '', '', ''], current: 1 })
})

test.each([
  ['Your Tesmira code is 123456.', '123456'],
  ['【Tesmira】验证码：654321，5分钟内有效', '654321'],
  ['Call 0123456789. Verification code: 246810x', '246810'],
  ['code1357924', '135792'],
  ['Reference 1234567', '234567'],
  ['Only 12345 here', undefined],
])('the message %j holds the code %s', (message, code) => {
  expect(extractVerificationCode(message)).toBe(code)
})
