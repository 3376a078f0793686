import { expect, test } from 'vitest'
import { aesEncrypt } from '@/utils/server/signedHeader'
import { getDropPoint, getHandleOffset, encryptAnswer } from './slide'

test('the handle follows the pointer and stays on the bar', () => {
  const bar = { left: 20, width: 300 }
  const offsets = [-50, 20, 30, 45, 170, 900].map(pointer => getHandleOffset(pointer, bar, 50))
  expect(offsets).toEqual([0, 0, -15, 0, 125, 248])
})

test('the position is scaled to the picture width of the server, and encrypted with the key of the puzzle', () => {
  const point = getDropPoint(150, 330)
  expect(point).toBe('{"x":140.9090909090909,"y":5}')
  expect(getDropPoint(undefined, 330)).toBe('{"x":null,"y":5}')
  expect(encryptAnswer(point, { token: 'T' })).toEqual({ pointJson: point, captchaVerification: `T---${point}` })
  const secretKey = '0123456789abcdef'
  expect(encryptAnswer(point, { token: 'T', secretKey })).toEqual({
    pointJson: aesEncrypt(point, secretKey),
    captchaVerification: aesEncrypt(`T---${point}`, secretKey),
  })
})
