import { t } from '@/locale/translator'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import { getNumberFormat } from './numbers'

/** The thousands separator of the app's language: ".", "," or a space. */
const getThousandsSeparator = () => getNumberFormat().format(12_345).charAt(2)

/**
 * Converts typed text to Latin digits and removes spaces and apostrophes between thousands. In other positions, as in
 * "12 50", they remain, which makes the number invalid. Text copied in Arabic contains invisible direction marks.
 */
const normalizeNumber = (typed: string) =>
  toLatinDigits(typed)
    .replace(/\p{Cf}/gu, '')
    .trim()
    .replace(/^\d{1,3}(?:[\s٬'’]\d{3})+(?!\d)/, whole => whole.replace(/\D/g, ''))

/** A number with a single separator, which may be a thousands or a decimal separator: "1,500". */
const ONE_GROUP = /^[1-9]\d{0,2}[.,]\d{3}$/
/** At least two thousands separators, or one and a fraction: "1,234,567" or "1,234.5". */
const THOUSANDS = /^\d{1,3}([.,])\d{3}(?:(?:\1\d{3})+(?:(?!\1)[.,٫]\d+)?|(?!\1)[.,٫]\d+)$/
/** Indian grouping, used in Hindi and Bengali: "1,50,000". */
const LAKHS = /^\d{1,2}(?:(,)\d{2})+,\d{3}(?:[.٫]\d+)?$/

/**
 * Whether a number such as "1,500" or "1.500" can mean both 1500 and 1.5. Always, if the currency has two decimals;
 * never, if it has none. With three decimals, only if the separator is the thousands separator of the app's language.
 * In quantities, which have no `decimals`, a comma is always ambiguous too.
 */
const isAmbiguous = (text: string, decimals?: number) =>
  ONE_GROUP.test(text) &&
  decimals !== 0 &&
  (decimals === 2 || text.includes(getThousandsSeparator()) || (decimals === undefined && text.includes(',')))

/**
 * Converts a typed number to the server's format: "1,5" becomes "1.5". Returns an empty text if it is invalid or
 * ambiguous. For money, `decimals` is the number of decimals of the currency.
 */
export function parseAmount(typed: string, decimals?: number) {
  const text = normalizeNumber(typed)
  if (isAmbiguous(text, decimals)) return ''
  if (decimals === 0 && ONE_GROUP.test(text)) return text.replace(/[.,]/, '')
  const grouped = THOUSANDS.exec(text) ?? LAKHS.exec(text)
  const [, whole = '', fraction = ''] =
    /^(\d*)(?:[.,٫](\d*))?$/.exec(grouped ? text.replaceAll(grouped[1]!, '') : text) ?? []
  return whole || fraction ? `${whole || 0}${fraction && `.${fraction}`}` : ''
}

/**
 * Returns the error message for a typed number, or `undefined` if it is valid. `invalidText` replaces the message for
 * invalid numbers. For "1,234", which is ambiguous, the message suggests 1.234 with `suggestedDecimals` decimals.
 */
export function validateAmount(
  typed: string,
  decimals?: number,
  invalidText = t('amount.noNumber'),
  suggestedDecimals = 4,
) {
  if (parseAmount(typed, decimals)) return undefined
  const text = normalizeNumber(typed)
  if (!isAmbiguous(text, decimals)) return invalidText
  const [whole = '', thousands = ''] = text.split(/[.,]/)
  // the message suggests both meanings. "1.500" would be ambiguous again, so the small number is shown with other
  // decimals: "1.5".
  const { length } = thousands.replace(/0+$/, '')
  const shownDecimals = length === 3 ? suggestedDecimals : length || 1
  const small = getNumberFormat({ minimumFractionDigits: shownDecimals, maximumFractionDigits: shownDecimals }).format(
    Number(`${whole}.${thousands}`),
  )
  return t('amount.doubtful', { typed: typed.trim(), large: whole + thousands, small })
}

/** Like `validateAmount`, for payments: fractions of the smallest unit are an error. */
export function validatePaymentAmount(
  typed: string,
  decimals: number,
  invalidText?: string,
  tooManyDecimalsText?: string,
) {
  const error = validateAmount(typed, decimals, invalidText, decimals)
  const [, fraction = ''] = parseAmount(typed, decimals).split('.')
  if (error !== undefined || fraction.replace(/0+$/, '').length <= decimals) return error
  return (
    tooManyDecimalsText ??
    t('amount.tooFine', { unit: getNumberFormat({ minimumFractionDigits: decimals }).format(10 ** -decimals) })
  )
}
