import { t } from '@/locale/translator'

/** Adds a colon to a label: "Price:". */
export const addColon = (name: string) => name + t('symbol.colon')

/** Isolates a name, so that its writing direction does not affect the surrounding sentence. */
export const isolateBidi = (name: string) => `\u2068${name}\u2069`

/** Shortens a text that is longer than `maxLength` to `keptLength` characters, without splitting a surrogate pair. */
export const truncate = (text: string, maxLength: number, keptLength = maxLength, end = '...') =>
  text.length > maxLength ? text.slice(0, keptLength).replace(/[\ud800-\udbff]$/, '') + end : text

/** Masks a name for public lists: only its first and last letters remain, or only the first of one or two. */
export function formatName(name: string) {
  const letters = [...name.trim()]
  return letters.length > 2 ? `${letters[0]}**${letters.at(-1)}` : `${letters[0] ?? ''}*`
}
