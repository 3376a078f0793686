import { toLatinDigits } from '../form/authIdentifier'

/** Separates the parts of a word, mostly in Persian, such as "روش‌های". Many people type a blank or nothing instead. */
const HALF_SPACE = '\u200c'

/**
 * Normalized characters by original character. Starts with those that Unicode normalization leaves apart, and the
 * half-space, which would be ignored otherwise; `normalizeLetter` caches the others here.
 */
const normalizedLetters = new Map(
  Object.entries({
    i: 'ı',
    ا: 'ٱ',
    ي: 'ىی',
    ك: 'ک',
    ه: 'ةەہھ',
    "'": '‘’',
    ' ': '-‐‑\u00a0\u202f',
    [HALF_SPACE]: HALF_SPACE,
  }).flatMap(([letter, variants]) => [...variants].map(variant => [variant, letter] as const)),
)

/**
 * Ignored characters: accents, Arabic vowel signs and the Arabic elongation character, the dots of Hindi and Bengali,
 * and invisible joiners. The vowel signs of Hindi and Bengali are letters and remain.
 */
const IGNORED_CHARACTERS = /[\p{Script=Inherited}\u0610-\u061a\u06d6-\u06ed\u0640\u093c\u09bc]/gu

/** Normalizes one character; a combining mark becomes an empty text. */
function normalizeLetter(letter: string) {
  const cached = normalizedLetters.get(letter)
  if (cached !== undefined) return cached
  const plain = letter.normalize('NFD').replace(IGNORED_CHARACTERS, '').normalize('NFC').toLowerCase()
  const normalized = normalizedLetters.get(plain) ?? toLatinDigits(plain)
  normalizedLetters.set(letter, normalized)
  return normalized
}

/**
 * Normalizes a text for searches: ignores case, accents, hyphens, the forms of Arabic letters and the script of digits.
 */
const normalize = (text: string) => Array.from(text, normalizeLetter).join('')

const normalizeTerm = (searchTerm: string) => normalize(searchTerm).replaceAll(HALF_SPACE, '')

/**
 * Returns a pattern that finds the search term in normalized texts. A half-space in the text matches a blank, and can
 * be left out.
 */
function buildPattern(searchTerm: string) {
  const patterns = Array.from(normalizeTerm(searchTerm), letter =>
    letter === ' ' ? `[ ${HALF_SPACE}]` : letter.replace(/[$()*+.?[\\\]^{|}]/, '\\$&'),
  )
  return new RegExp(patterns.join(`${HALF_SPACE}?`), 'g')
}

/** Whether a text contains the search term. */
export const matchesSearch = (text: string, searchTerm: string) => buildPattern(searchTerm).test(normalize(text))

/** Splits a text at the matches of the search term: every second part is a match, in its original spelling. */
export function splitAtMatches(text: string, searchTerm: string) {
  if (!normalizeTerm(searchTerm)) return [text]
  const characters = Array.from(text)
  // index of the original letter for each normalized character
  const letterIndexes = characters.flatMap((letter, index) =>
    Array.from({ length: normalizeLetter(letter).length }, () => index),
  )

  const parts: string[] = []
  let end = 0
  for (const { 0: match, index } of normalize(text).matchAll(buildPattern(searchTerm))) {
    const start = letterIndexes[index]!
    parts.push(characters.slice(end, start).join(''))
    // up to the next letter, to include combining marks
    end = letterIndexes[index + match.length] ?? characters.length
    parts.push(characters.slice(start, end).join(''))
  }
  return [...parts, characters.slice(end).join('')]
}
