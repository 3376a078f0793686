import { matchesSearch } from '@/utils/text/search'

export interface LetterGroup<T> {
  letter: string
  items: T[]
}

/** The rows one of whose texts holds the query. */
export function filterByText<T>(rows: readonly T[], query: string, textsOf: (row: T) => readonly (string | undefined)[]) {
  const typed = query.trim()
  return typed ? rows.filter(row => textsOf(row).some(text => text && matchesSearch(text, typed))) : rows
}

/** For each letter the first Chinese character, in the order of their sounds, that is spelled with it. */
const SOUNDS = Object.entries({
  ...{ A: '阿', B: '八', C: '嚓', D: '哒', E: '妸', F: '发', G: '旮', H: '哈', J: '讥', K: '咔', L: '垃', M: '妈' },
  ...{ N: '拏', O: '噢', P: '妑', Q: '七', R: '呥', S: '仨', T: '他', W: '穵', X: '夕', Y: '丫', Z: '帀' },
})
const BY_SOUND = 'zh-u-co-pinyin'

/** The letter that a text is looked up under; an Alif is one, with or without its Hamza. */
export const getFirstLetter = (text: string) => [...text][0]?.toUpperCase().replace(/[أإآ]/, 'ا') ?? '#'

function letterOf(text: string, compare: Intl.Collator['compare']) {
  const first = getFirstLetter(text)
  if (!/\p{Script=Han}/u.test(first)) return first
  // the character has another sound in the name of Peru than everywhere else
  return /^[秘祕][鲁魯]/.test(text) ? 'B' : SOUNDS.findLast(([, start]) => compare(start, first) <= 0)![0]
}

/** Rows under the first letter of their text, both in the order of the language; Chinese texts under the letter that they are typed with. */
export function groupByLetter<T>(rows: readonly T[], textOf: (row: T) => string, language: string): LetterGroup<T>[] {
  const { compare } = new Intl.Collator(language.startsWith('zh') ? BY_SOUND : language)
  const sounds = new Intl.Collator(BY_SOUND)
  const groups = new Map<string, T[]>()
  for (const row of [...rows].sort((a, b) => compare(textOf(a), textOf(b)))) {
    const letter = letterOf(textOf(row), sounds.compare)
    const items = groups.get(letter)
    if (items) items.push(row)
    else groups.set(letter, [row])
  }
  return [...groups].map(([letter, items]) => ({ letter, items })).sort((a, b) => compare(a.letter, b.letter))
}
