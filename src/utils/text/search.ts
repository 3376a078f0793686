import { toLatinDigits } from '../form/authIdentifier'

/** Letters as searches compare them. First those that people type for one another, and that Unicode does not trace back to the same one. */
const letters = new Map(
  Object.entries({ i: 'ı', ا: 'ٱ', ي: 'ىی', ك: 'ک', ه: 'ةەہھ', "'": '‘’', ' ': '-‐‑\u00a0\u202f' }).flatMap(([letter, others]) =>
    [...others].map(other => [other, letter] as const),
  ),
)

/**
 * Accents, Arabic vowel signs, the Arabic stretching line, the dots of Hindi and Bengali, and invisible joiners. The vowel
 * signs of Hindi and Bengali are letters, and stay.
 */
const MARKS = /[\p{Script=Inherited}\u0610-\u061a\u06d6-\u06ed\u0640\u093c\u09bc]/gu

/** One letter makes one letter; a mark alone becomes nothing. */
function normalizeLetter(letter: string) {
  const known = letters.get(letter)
  if (known !== undefined) return known
  const plain = letter.normalize('NFD').replace(MARKS, '').normalize('NFC').toLowerCase()
  const normalized = letters.get(plain) ?? toLatinDigits(plain)
  letters.set(letter, normalized)
  return normalized
}

/** A text as searches compare it: letter case, accents, hyphens, the forms of Arabic letters and the digits of each script make no difference. */
const normalize = (text: string) => Array.from(text, normalizeLetter).join('')

/** Whether a text holds what somebody typed. */
export const matchesSearch = (text: string, typed: string) => normalize(text).includes(normalize(typed))

/** A text in parts: every second one is what somebody typed, as the text writes it. */
export function splitAtMatches(text: string, typed: string) {
  const wanted = normalize(typed)
  if (!wanted) return [text]
  const written = Array.from(text)
  // the letter of the text that each normalized character comes from
  const origins = written.flatMap((letter, index) => Array.from({ length: normalizeLetter(letter).length }, () => index))
  const normalized = normalize(text)

  const parts: string[] = []
  let end = 0
  for (let at = normalized.indexOf(wanted); at >= 0; at = normalized.indexOf(wanted, at + wanted.length)) {
    const start = origins[at]!
    parts.push(written.slice(end, start).join(''))
    // up to the next letter: its marks belong to it
    end = origins[at + wanted.length] ?? written.length
    parts.push(written.slice(start, end).join(''))
  }
  return [...parts, written.slice(end).join('')]
}
