import { t } from '@/locale/translator'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import { getNumberFormat } from './numbers'

/** What stands between the thousands in the reader's language: "1.000" or "1,000". */
const groupMark = () => getNumberFormat().format(12_345).charAt(2)

/**
 * What was typed, in common digits, and without the marks that part nothing but thousands. Where they part anything else
 * ("12 50"), they stay, and it is no number. Text copied in Arabic brings unseen marks of its direction.
 */
const plain = (typed: string) =>
  toLatinDigits(typed)
    .replace(/\p{Cf}/gu, '')
    .trim()
    .replace(/^\d{1,3}(?:[\s٬'’]\d{3})+(?!\d)/, whole => whole.replace(/\D/g, ''))

const ONE_GROUP = /^[1-9]\d{0,2}[.,]\d{3}$/
/** Two groups at least, or one before a fraction. */
const THOUSANDS = /^\d{1,3}([.,])\d{3}(?:(?:\1\d{3})+(?:(?!\1)[.,٫]\d+)?|(?!\1)[.,٫]\d+)$/
/** "1,50,000", as Hindi and Bengali have it. */
const LAKHS = /^\d{1,2}(?:(,)\d{2})+,\d{3}(?:[.٫]\d+)?$/

/**
 * "1,500" is a thousand and a half to some, one and a half to others; so is "1.500" where the money has hundredths. Where
 * it has thousandths, the reader's language tells.
 */
const isDoubtful = (text: string, decimals?: number) =>
  ONE_GROUP.test(text) && decimals !== 0 && (decimals === 2 || text.includes(groupMark()) || (decimals === undefined && text.includes(',')))

/**
 * A number as any keyboard writes it, in the form that servers read: "1,5" is "1.5". Empty for what is no number, or could be two.
 * With money go the `decimals` that its currency has.
 */
export function parseAmount(typed: string, decimals?: number) {
  const text = plain(typed)
  if (isDoubtful(text, decimals)) return ''
  if (decimals === 0 && ONE_GROUP.test(text)) return text.replace(/[.,]/, '')
  const grouped = THOUSANDS.exec(text) ?? LAKHS.exec(text)
  const [, whole = '', fraction = ''] = /^(\d*)(?:[.,٫](\d*))?$/.exec(grouped ? text.replaceAll(grouped[1]!, '') : text) ?? []
  return whole || fraction ? `${whole || 0}${fraction && `.${fraction}`}` : ''
}

/**
 * What is wrong with a number that was typed; nothing where it can be read. A form may have its own words for what is no
 * number, and take `finest` decimals at the most.
 */
export function validateAmount(typed: string, decimals?: number, noNumber = t('amount.noNumber'), finest = 4) {
  if (parseAmount(typed, decimals)) return undefined
  const text = plain(typed)
  if (!isDoubtful(text, decimals)) return noNumber
  const [whole = '', thousands = ''] = text.split(/[.,]/)
  // with another count of decimals it can be read
  const { length } = thousands.replace(/0+$/, '')
  const shown = length === 3 ? finest : length || 1
  const small = getNumberFormat({ minimumFractionDigits: shown, maximumFractionDigits: shown }).format(Number(`${whole}.${thousands}`))
  return t('amount.doubtful', { typed: typed.trim(), large: whole + thousands, small })
}

/** The same for money that is about to move: nobody can pay parts of a cent. */
export function validatePaymentAmount(typed: string, decimals: number, noNumber?: string, tooFine?: string) {
  const fault = validateAmount(typed, decimals, noNumber, decimals)
  const [, fraction = ''] = parseAmount(typed, decimals).split('.')
  if (fault !== undefined || fraction.replace(/0+$/, '').length <= decimals) return fault
  return tooFine ?? t('amount.tooFine', { unit: getNumberFormat({ minimumFractionDigits: decimals }).format(10 ** -decimals) })
}
