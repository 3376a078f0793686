import { toLatinDigits } from '../form/authIdentifier'

/** Normalized characters by original character. Starts with those that Unicode normalization leaves apart; `normalizeLetter` caches the others here. */
const normalizedLetters = new Map(
  Object.entries({ i: 'ı', ا: 'ٱ', ي: 'ىی', ك: 'ک', ه: 'ةەہھ', "'": '‘’', ' ': '-‐‑\u00a0\u202f' }).flatMap(([letter, variants]) =>
    [...variants].map(variant => [variant, letter] as const),
  ),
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

/** Normalizes a text for searches: ignores case, accents, hyphens, the forms of Arabic letters and the script of digits. */
const normalize = (text: string) => Array.from(text, normalizeLetter).join('')

/** Whether a text contains the search term. */
export const matchesSearch = (text: string, searchTerm: string) => normalize(text).includes(normalize(searchTerm))

/** Splits a text at the matches of the search term: every second part is a match, in its original spelling. */
export function splitAtMatches(text: string, searchTerm: string) {
  const normalizedTerm = normalize(searchTerm)
  if (!normalizedTerm) return [text]
  const characters = Array.from(text)
  // index of the original letter for each normalized character
  const letterIndexes = characters.flatMap((letter, index) => Array.from({ length: normalizeLetter(letter).length }, () => index))
  const normalized = normalize(text)

  const parts: string[] = []
  let end = 0
  for (let at = normalized.indexOf(normalizedTerm); at >= 0; at = normalized.indexOf(normalizedTerm, at + normalizedTerm.length)) {
    const start = letterIndexes[at]!
    parts.push(characters.slice(end, start).join(''))
    // up to the next letter, to include combining marks
    end = letterIndexes[at + normalizedTerm.length] ?? characters.length
    parts.push(characters.slice(start, end).join(''))
  }
  return [...parts, characters.slice(end).join('')]
}
