import { toFormatLocale } from '@/locale/language'
import { translator } from '@/locale/translator'

/** Formats numbers with the separators of the app's language. */
export const getNumberFormat = (options?: Intl.NumberFormatOptions) => ({
  format(value: number) {
    // small numbers are the same in all languages, and creating a number format is slow on phones
    if (Number.isInteger(value) && value >= 0 && value < 1000 && !options?.minimumFractionDigits) return String(value)
    return new Intl.NumberFormat(toFormatLocale(translator.locale), options).format(value)
  },
})

/** Formats a count: "1,290", or "1.290" in German. */
export const formatNumber = (count = 0) => getNumberFormat().format(count)

/** Like `formatNumber`, but shows a dash while the count is not loaded, instead of 0. */
export const formatOptionalNumber = (count?: number) => (count === undefined ? '–' : formatNumber(count))
