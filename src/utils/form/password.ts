import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'

const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))

/**
 * The only form in which a password leaves the phone. The server's salts look like Base64,
 * but it is their characters that count, not what they decode to.
 */
export function hashPassword(password: string, salt: string, { iterations = 10_000, keySize = 256 } = {}) {
  if (!password || !salt) throw new Error('密码和盐值不能为空')
  return base64(pbkdf2(sha256, password, salt, { c: iterations, dkLen: keySize / 8 })).replace(/=+$/, '')
}

export const generateSalt = (length = 16) => base64(crypto.getRandomValues(new Uint8Array(length)))

/** What a new account takes: 6 to 16 letters and digits, at least one of each. */
export const isValidPassword = (password: string) => /^(?=.*[a-z])(?=.*\d)[a-z\d]{6,16}$/i.test(password)
