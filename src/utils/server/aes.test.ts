/*
 * Compares the app's AES encryption with Node's cipher on reproducible bytes, and checks that a
 * key of an invalid length is refused.
 */
import { createCipheriv } from 'node:crypto'
import { expect, test } from 'vitest'
import { encryptAesEcb } from './aes'

const bytes = (length: number) => Uint8Array.from({ length }, (_, at) => (at * 151 + length * 7) % 256)

test('gives the same result as Node’s cipher for all key lengths and text lengths', () => {
  for (const size of [16, 24, 32]) {
    // Includes multiples of 16, which gain a whole block of padding: 16 bytes become 32.
    for (let length = 0; length < 50; length++) {
      const cipher = createCipheriv(`aes-${size * 8}-ecb`, bytes(size), null)
      const expected = Buffer.concat([cipher.update(bytes(length)), cipher.final()])
      expect(Buffer.from(encryptAesEcb(bytes(length), bytes(size)))).toEqual(expected)
    }
  }
  expect(() => encryptAesEcb(bytes(3), bytes(10))).toThrow(RangeError)
})
