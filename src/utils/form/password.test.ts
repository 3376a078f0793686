import { expect, test } from 'vitest'
import { generateSalt, hashPassword, isValidPassword } from './password'

const SALT = '3q2+7wABAgMEBQYHCAkKCw=='

test('passwords are hashed as the server expects', () => {
  expect(hashPassword('Halal2024', SALT)).toBe('3Ow6bjJbmzZDsqVekUCvsgPl9Vvd1nBVOsKiS/OUj0M')
  // the salt is used as text; spaces and other scripts in a password are significant
  const others = [
    hashPassword('Halal2024', atob(SALT)),
    hashPassword(' Halal2024', SALT),
    hashPassword('حلال٢٠٢٤', SALT),
  ]
  expect(new Set(others).size).toBe(3)
  for (const hash of others) expect(hash).toMatch(/^[A-Za-z\d+/]{43}$/)
})

test('hashing requires a salt', () => {
  expect(() => hashPassword('Halal2024', '')).toThrow('密码和盐值不能为空')
  expect(generateSalt()).toMatch(/^.{22}==$/)
})

test('new passwords need letters and digits, 6 to 16 characters', () => {
  const tried = ['abc123', 'ABCDEFGHIJKLMNO1', 'abcdef', '123456', 'ab 123', 'abc_123', 'ab123', 'abcdefghijklmnop1']
  expect(tried.filter(isValidPassword)).toEqual(['abc123', 'ABCDEFGHIJKLMNO1'])
})
