import { dateLanguage } from '@/locale/language'
import { translator } from '@/locale/translator'

/** Numbers with the separators of the app's language. */
export const numberFormat = (options?: Intl.NumberFormatOptions) => new Intl.NumberFormat(dateLanguage(translator.locale), options)

/** How many there are: "1,290", and "1.290" to German readers. */
export const countText = (count = 0) => numberFormat().format(count)
