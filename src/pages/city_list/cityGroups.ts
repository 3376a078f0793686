import type { CityRecord } from '@/api/city'
import { getFirstLetter, type LetterGroup } from '@/components/picker/letterGroups'
import { translator } from '@/locale/translator'
import { matchesSearch } from '@/utils/text/search'

/** Converts Chinese text to pinyin, its spelling in Latin letters, and returns other text unchanged. */
export type ToPinyin = (text: string) => string

/** Whether the text contains Chinese characters. */
export const isChinese = (text = '') => /\p{Script=Han}/u.test(text)

/** Loads the pinyin dictionary. It is large, so call this only if there are Chinese names. */
export async function loadPinyin(): Promise<ToPinyin> {
  const { pinyin } = await import('pinyin-pro')
  const cache = new Map<string, string>()
  return text => {
    if (!isChinese(text)) return text
    if (!cache.has(text)) cache.set(text, pinyin(text, { toneType: 'none', type: 'array', v: true }).join(''))
    return cache.get(text)!
  }
}

function groupByFirstLetter(
  cities: readonly CityRecord[],
  getText: (city: CityRecord) => string,
): LetterGroup<CityRecord>[] {
  const groups = new Map<string, CityRecord[]>()
  for (const city of cities) {
    const letter = getFirstLetter(getText(city), translator.locale)
    groups.set(letter, [...(groups.get(letter) ?? []), city])
  }
  return [...groups].map(([letter, items]) => ({ letter, items }))
}

/** Groups cities by the first letter of their names, in alphabetical order. */
export const groupCities = (cities: readonly CityRecord[], toPinyin: ToPinyin) =>
  groupByFirstLetter(cities, ({ name }) => toPinyin(name)).sort((a, b) => (a.letter < b.letter ? -1 : 1))

/**
 * Returns the cities whose name, local name or pinyin contains the query, grouped by the first letter of the local name
 * or its pinyin. Returns all cities for an empty query.
 */
export function searchCities(cities: readonly CityRecord[], query: string, toPinyin: ToPinyin) {
  const trimmedQuery = query.trim()
  if (!trimmedQuery) return groupCities(cities, toPinyin)
  const matches = cities.filter(({ name, localName = '' }) =>
    [name, localName, toPinyin(localName)].some(text => matchesSearch(text, trimmedQuery)),
  )
  return groupByFirstLetter(matches, ({ name, localName }) => toPinyin(localName || name))
}
