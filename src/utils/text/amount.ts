import { t, translator } from '@/locale/translator'
import { commonDigits } from '@/utils/form/authIdentifier'

/** Whether the reader's language writes a thousand as "1.000". */
const hasPointGroups = () => new Intl.NumberFormat(translator.locale, { numberingSystem: 'latn' }).format(12_345).includes('.')

/** What was typed, in common digits and with the marks that nobody can misread taken for what they are. */
const plain = (typed: string) => commonDigits(typed).replace(/[\s٬'’]/g, '')

/** "1,500" is a thousand and a half to some, one and a half to others. */
const isDoubtful = (text: string) => /^[1-9]\d{0,2},\d{3}$/.test(text) || (/^[1-9]\d{0,2}\.\d{3}$/.test(text) && hasPointGroups())

/** A number as any keyboard writes it, in the form that servers read: "1,5" is "1.5". Empty for what is no number, or could be two. */
export function amountIn(typed: string) {
  const text = plain(typed)
  if (isDoubtful(text)) return ''
  // groups of thousands: two at least, or one before a fraction
  const grouped = /^\d{1,3}([.,])\d{3}(?:(?:\1\d{3})+(?:(?!\1)[.,٫]\d+)?|(?!\1)[.,٫]\d+)$/.exec(text)
  const [, whole = '', fraction = ''] = /^(\d*)(?:[.,٫](\d*))?$/.exec(grouped ? text.replaceAll(grouped[1]!, '') : text) ?? []
  return whole || fraction ? `${whole || 0}${fraction && `.${fraction}`}` : ''
}

/** What is wrong with a number that was typed; nothing where it can be read. */
export function amountFault(typed: string) {
  if (amountIn(typed)) return undefined
  const text = plain(typed)
  if (!isDoubtful(text)) return t('amount.noNumber')
  const [whole = '', thousands = ''] = text.split(/[.,]/)
  // with another count of decimals it can be read
  const fraction = thousands.replace(/0+$/, '') || '0'
  return t('amount.doubtful', { typed: typed.trim(), large: whole + thousands, small: `${whole}.${fraction.length === 3 ? `${fraction}0` : fraction}` })
}

/** An amount of money, which has two decimals at the most: "12,5" has a fraction, "45,000" and "45.000" have thousands. No number is NaN. */
export function paymentIn(typed: string) {
  const [, whole = '', fraction = ''] = /^(.*?)(?:[.,٫](\d{1,2}))?$/.exec(commonDigits(typed).trim()) ?? []
  return Number(`${whole.replace(/[.,٫٬\s]/g, '')}.${fraction}`)
}
