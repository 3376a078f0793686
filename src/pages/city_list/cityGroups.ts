import type { CityRecord } from '@/api/city'
import { getFirstLetter, type LetterGroup } from '@/components/picker/letterGroups'
import { matchesSearch } from '@/utils/text/search'

export type ToPinyin = (text: string) => string

export const isChinese = (text = '') => /\p{Script=Han}/u.test(text)

/** Writes Chinese names as they are typed. The dictionary is large: ask for it only when there are such names. */
export async function loadPinyin(): Promise<ToPinyin> {
  const { pinyin } = await import('pinyin-pro')
  const known = new Map<string, string>()
  return text => {
    if (!isChinese(text)) return text
    if (!known.has(text)) known.set(text, pinyin(text, { toneType: 'none', type: 'array', v: true }).join(''))
    return known.get(text)!
  }
}

function grouped(cities: readonly CityRecord[], textOf: (city: CityRecord) => string): LetterGroup<CityRecord>[] {
  const groups = new Map<string, CityRecord[]>()
  for (const city of cities) {
    const letter = getFirstLetter(textOf(city))
    groups.set(letter, [...(groups.get(letter) ?? []), city])
  }
  return [...groups].map(([letter, items]) => ({ letter, items }))
}

/** Every city under the first letter of its name. */
export const allCities = (cities: readonly CityRecord[], toPinyin: ToPinyin) => grouped(cities, ({ name }) => toPinyin(name)).sort((a, b) => (a.letter < b.letter ? -1 : 1))

/** Cities by their name, their local name, or its pinyin; they stand under the first letter of the latter. */
export function findCities(cities: readonly CityRecord[], search: string, toPinyin: ToPinyin) {
  const wanted = search.trim()
  if (!wanted) return allCities(cities, toPinyin)
  const found = cities.filter(({ name, localName = '' }) => [name, localName, toPinyin(localName)].some(text => matchesSearch(text, wanted)))
  return grouped(found, ({ name, localName }) => toPinyin(localName || name))
}
