/** Doubles a value in the finite field that AES uses. */
const double = (byte: number) => (byte << 1) ^ (byte & 0x80 ? 0x11b : 0)

/** The AES substitution table. */
const SBOX = new Uint8Array(256).fill(0x63, 0, 1)
for (let value = 1, inverse = 1, more = true; more; more = value !== 1) {
  value ^= double(value)
  // the inverse of three times a value is a third of its inverse
  for (const shift of [1, 2, 4]) inverse ^= inverse << shift
  inverse &= 0xff
  if (inverse & 0x80) inverse ^= 0x09
  const repeated = inverse * 0x101
  SBOX[value] = inverse ^ (repeated >> 4) ^ (repeated >> 5) ^ (repeated >> 6) ^ (repeated >> 7) ^ 0x63
}

/** Returns the keys of all rounds, one after the other. */
function expandKey(key: Uint8Array) {
  const rounds = key.length / 4 + 6
  const keys = new Uint8Array(16 * (rounds + 1))
  keys.set(key)
  let roundConstant = 1
  for (let offset = key.length; offset < keys.length; offset += 4) {
    let word = [...keys.subarray(offset - 4, offset)]
    const keyOffset = offset % key.length
    if (keyOffset === 0) {
      word = [...word.slice(1), word[0]!].map(byte => SBOX[byte]!)
      word[0]! ^= roundConstant
      roundConstant = double(roundConstant)
    } else if (key.length === 32 && keyOffset === 16) word = word.map(byte => SBOX[byte]!)
    word.forEach((byte, index) => (keys[offset + index] = byte ^ keys[offset + index - key.length]!))
  }
  return keys
}

/** The last expanded key: nearly all texts are encrypted with the same one, about ten of them at every start. */
let cachedKey = { key: '', rounds: new Uint8Array() }
function getRoundKeys(key: Uint8Array) {
  if (cachedKey.key !== String(key)) cachedKey = { key: String(key), rounds: expandKey(key) }
  return cachedKey.rounds
}

/**
 * Encrypts 16 bytes in place. Uses plain loops, because it runs at the start of the app, before the JavaScript engine
 * has optimized it.
 */
function encryptBlock(state: Uint8Array, keys: Uint8Array) {
  const substituted = new Uint8Array(16)
  for (let i = 0; i < 16; i++) state[i]! ^= keys[i]!
  for (let key = 16; key < keys.length; key += 16) {
    const isLast = key + 16 === keys.length
    // shifts each row of the 4×4 block by its index
    for (let i = 0; i < 16; i++) substituted[i] = SBOX[state[(i * 5) & 15]!]!
    for (let i = 0; i < 16; i++) {
      const current = substituted[i]!
      const column = i & 12
      const columnSum =
        substituted[column]! ^ substituted[column + 1]! ^ substituted[column + 2]! ^ substituted[column + 3]!
      const mixed = isLast ? current : current ^ columnSum ^ double(current ^ substituted[column + ((i + 1) & 3)]!)
      state[i] = mixed ^ keys[key + i]!
    }
  }
}

/**
 * Encrypts with AES in ECB mode and PKCS#7 padding, as the backend expects. Not from a library, because every start
 * needs it before the first request: libraries build tables first, which takes 20 ms on a slow phone.
 */
export function encryptAesEcb(bytes: Uint8Array, key: Uint8Array) {
  if (![16, 24, 32].includes(key.length)) throw new RangeError(`An AES key has no ${key.length} bytes`)
  const padding = 16 - (bytes.length % 16)
  const padded = new Uint8Array(bytes.length + padding).fill(padding)
  padded.set(bytes)
  const keys = getRoundKeys(key)
  for (let offset = 0; offset < padded.length; offset += 16) encryptBlock(padded.subarray(offset, offset + 16), keys)
  return padded
}
