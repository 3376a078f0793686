import { t } from '@/locale/translator'

/** The name of what follows it: "Price:". */
export const addColon = (name: string) => name + t('symbol.colon')

/** A name in a script of its own does not turn the sentence that it stands in. */
export const isolateBidi = (name: string) => `\u2068${name}\u2069`

/** A text over its limit keeps so many characters, never half a character. */
export const truncate = (text: string, limit: number, kept = limit, end = '...') => (text.length > limit ? text.slice(0, kept).replace(/[\ud800-\udbff]$/, '') + end : text)

/** A name as public lists show it: its first and last letter. */
export function formatName(name: string) {
  const letters = [...name.trim()]
  return letters.length > 2 ? `${letters[0]}**${letters.at(-1)}` : `${letters[0] ?? ''}*`
}
