import { t } from '@/locale/translator'

/** The name of what follows it: "Price:". */
export const named = (name: string) => name + t('symbol.colon')

/** A name in a script of its own does not turn the sentence that it stands in. */
export const apart = (name: string) => `\u2068${name}\u2069`

/** A name as public lists show it: its first and last letter. */
export function formatName(name: string) {
  const letters = [...name.trim()]
  return letters.length > 2 ? `${letters[0]}**${letters.at(-1)}` : `${letters[0] ?? ''}*`
}
