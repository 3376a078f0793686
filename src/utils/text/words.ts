import { t } from '@/locale/translator'

/** The name of what follows it: "Price:". */
export const named = (name: string) => name + t('symbol.colon')

/** A name in a script of its own does not turn the sentence that it stands in. */
export const apart = (name: string) => `\u2068${name}\u2069`
