import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'

const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))

/** Hashes a password before it is sent. The salt is used as text, although it looks like Base64. */
export function hashPassword(password: string, salt: string, { iterations = 10_000, keySize = 256 } = {}) {
  if (!password || !salt) throw new Error('密码和盐值不能为空')
  return base64(pbkdf2(sha256, password, salt, { c: iterations, dkLen: keySize / 8 })).replace(/=+$/, '')
}

/** Only for the sandbox and tests: the app gets its salts from the server. */
export const generateSalt = (length = 16) => base64(crypto.getRandomValues(new Uint8Array(length)))

/** Rules for new passwords: 6 to 16 letters and digits, at least one of each. */
export const isValidPassword = (password: string) => /^(?=.*[a-z])(?=.*\d)[a-z\d]{6,16}$/i.test(password)
