import { matchesSearch } from '@/utils/text/search'

export interface LetterGroup<T> {
  letter: string
  items: T[]
}

/** Returns the rows that match a search: those of which any text contains the query. */
export function filterByText<T>(
  rows: readonly T[],
  query: string,
  getTexts: (row: T) => readonly (string | undefined)[],
) {
  const search = query.trim()
  return search ? rows.filter(row => getTexts(row).some(text => text && matchesSearch(text, search))) : rows
}

/** For each letter, the first Chinese character whose pinyin spelling starts with it. */
const PINYIN_STARTS = Object.entries({
  ...{ A: '阿', B: '八', C: '嚓', D: '哒', E: '妸', F: '发', G: '旮', H: '哈', J: '讥', K: '咔', L: '垃', M: '妈' },
  ...{ N: '拏', O: '噢', P: '妑', Q: '七', R: '呥', S: '仨', T: '他', W: '穵', X: '夕', Y: '丫', Z: '帀' },
})
const PINYIN_LOCALE = 'zh-u-co-pinyin'

/**
 * Returns the first letter of a text for grouping: in upper case, with variants of the Arabic letter Alif as a plain
 * Alif, and without accents that the language ignores. French has "É" under E, but in Turkish "Ç" is a letter of its
 * own.
 */
export function getFirstLetter(text: string, language: string) {
  const letter = [...text][0]?.toUpperCase().replace(/[أإآ]/, 'ا') ?? '#'
  const plainLetter = [...letter.normalize('NFD')][0]!
  const isOwnLetter =
    letter !== plainLetter && letter.localeCompare(plainLetter, language, { sensitivity: 'base' }) !== 0
  return isOwnLetter ? letter : plainLetter
}

/** Like `getFirstLetter`, but returns the first letter of the pinyin spelling for Chinese texts. */
function getGroupLetter(text: string, language: string, compare: Intl.Collator['compare']) {
  const first = getFirstLetter(text, language)
  if (!/\p{Script=Han}/u.test(first)) return first
  // this character is pronounced "bi" in the name of Peru, and "mi" elsewhere
  return /^[秘祕][鲁魯]/.test(text) ? 'B' : PINYIN_STARTS.findLast(([, start]) => compare(start, first) <= 0)![0]
}

/** Groups rows by the first letter of their text, sorted for the language. Chinese texts are grouped by pinyin. */
export function groupByLetter<T>(rows: readonly T[], getText: (row: T) => string, language: string): LetterGroup<T>[] {
  const { compare } = new Intl.Collator(language.startsWith('zh') ? PINYIN_LOCALE : language)
  const pinyinCollator = new Intl.Collator(PINYIN_LOCALE)
  const groups = new Map<string, T[]>()
  for (const row of [...rows].sort((a, b) => compare(getText(a), getText(b)))) {
    const letter = getGroupLetter(getText(row), language, pinyinCollator.compare)
    const items = groups.get(letter)
    if (items) items.push(row)
    else groups.set(letter, [row])
  }
  return [...groups].map(([letter, items]) => ({ letter, items })).sort((a, b) => compare(a.letter, b.letter))
}
