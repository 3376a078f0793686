import { toDateLocale } from '@/locale/language'
import { translator } from '@/locale/translator'

/** Numbers with the separators of the app's language. */
export const getNumberFormat = (options?: Intl.NumberFormatOptions) => ({
  format(value: number) {
    // small ones look alike in all languages, and phones take a while to learn how each writes the others
    if (Number.isInteger(value) && value >= 0 && value < 1000 && !options?.minimumFractionDigits) return String(value)
    return new Intl.NumberFormat(toDateLocale(translator.locale), options).format(value)
  },
})

/** How many there are: "1,290", and "1.290" to German readers. */
export const formatNumber = (count = 0) => getNumberFormat().format(count)

/** The same for one that may not have been loaded: nobody should read that they have nothing. */
export const formatOptionalNumber = (count?: number) => (count === undefined ? '–' : formatNumber(count))
