import { shallowRef } from 'vue'
import type { CurrencyChoice } from '@/api/country'
import { CacheKeys } from '@/config/stored'
import { getDirection } from '@/locale/language'
import { translator } from '@/locale/translator'
import { readRecord, writeRecord } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'
import { withDefault, record, text, type Schema } from '@/utils/server/read'
import { CURRENCY_SYMBOLS, getCurrencyDecimals } from './currencySymbols'
import { getNumberFormat } from './numbers'

type Text = string | null | undefined

/**
 * The currency of a record, or of the record it belongs to: `line.currency || order.currency`. If both are empty,
 * amounts are in yuan, the default of the shop and the bookings. If only a symbol is known, pass `{ sign }`; if it is
 * empty, the amount is shown without a currency.
 */
export type MoneyCurrency = Text | { sign?: Text; code?: Text }

export interface MoneyOptions {
  /** Shows "$12" instead of "$12.00"; "$12.50" remains. */
  short?: boolean
  /** Adds the currency code ("$3,354.00 USD"), for the main total of a screen. */
  code?: boolean
}

/**
 * The parts of a formatted amount, joined without spaces: `sign + whole + cents`, or `whole + cents + sign` if
 * `isSymbolAfter` is set.
 */
export interface MoneyParts {
  sign: string
  isSymbolAfter: boolean
  /** The digits before the decimal separator, such as "3,354". */
  whole: string
  /** The decimal separator and the digits after it, such as ".00"; may be empty. */
  cents: string
  /**
   * The currency code to show after the amount, such as "HKD": requested, or needed because the symbol alone means
   * another currency.
   */
  code: string
}

const preferredCurrency = shallowRef<CurrencyChoice>()
clearOnUserChange(() => (preferredCurrency.value = undefined))
export const currencyChoiceSchema: Schema<CurrencyChoice> = record({
  code: text,
  symbol: text,
  flagUrl: withDefault(text, ''),
})

/**
 * Returns the currency selected in the settings, which the server stores too. Amounts are in this currency only if
 * their record says so.
 */
export const getPreferredCurrency = () =>
  preferredCurrency.value ??
  readRecord(CacheKeys.USER_CURRENCY, currencyChoiceSchema) ??
  readRecord(CacheKeys.DEFAULT_CURRENCY, currencyChoiceSchema)

/** Stores the currency on this phone; the settings page sends it to the server. */
export function setPreferredCurrency(choice: CurrencyChoice) {
  preferredCurrency.value = choice
  writeRecord(CacheKeys.USER_CURRENCY, choice)
}

/** Symbols for two of the currencies that share "$". The others, except USD, are shown with their code. */
const CLEARER_SYMBOLS: Record<string, string> = { AUD: 'A$', CAD: 'C$' }

/**
 * For symbols that several currencies share: the only currency that is shown without its code. Empty if all are shown
 * with it.
 */
const DEFAULT_CODES: Record<string, string> = { $: 'USD', '¥': 'CNY', '£': 'GBP', '﷼': 'SAR', kr: '', Sh: '' }

const trimText = (text: Text) => (typeof text === 'string' ? text.trim() : '')

function findCurrency(currency: MoneyCurrency) {
  const named = currency && typeof currency === 'object' ? currency : { code: trimText(currency) || 'CNY' }
  const code = trimText(named.code).toUpperCase().replace(/^RMB$/, 'CNY')
  const sign = trimText(named.sign).replace('￥', '¥') || CLEARER_SYMBOLS[code] || CURRENCY_SYMBOLS[code]
  return sign ? { sign, code, isShared: (DEFAULT_CODES[sign] ?? code) !== code } : { sign: code, code: '' }
}

/** Rounds up to the given number of decimals. Returns `undefined` if the amount is not a number. */
function roundUp(amount: unknown, decimals: number) {
  const number = typeof amount === 'number' || trimText(amount as Text) ? Number(amount) : Number.NaN
  // shifts the decimal point in the text, because 1.15 * 100 is slightly less than 115
  const inSmallestUnit = Math.ceil(Number(`${number}e${decimals}`))
  return Number.isSafeInteger(inSmallestUnit) ? inSmallestUnit / 10 ** decimals : undefined
}

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb50-\ufefc]/
const SYMBOLS_AFTER_NUMBER = /^(kr|zł|Ft|Kč)$/

/**
 * Formats an amount in parts, for prices shown in several text sizes. Returns `undefined` if the amount is missing or
 * not a number.
 */
export function getMoneyParts(
  amount: unknown,
  currency?: MoneyCurrency,
  { short, code: isCodeRequested }: MoneyOptions = {},
): MoneyParts | undefined {
  const { sign, code, isShared } = findCurrency(currency)
  const currencyDecimals = getCurrencyDecimals(code)
  // fractions of a yen are shown if the server sends them
  const decimals = currencyDecimals || 2
  const value = roundUp(amount, decimals)
  if (value === undefined) return undefined
  const shownDecimals = Number.isInteger(value) && (short || !currencyDecimals) ? 0 : decimals
  const minus = value < 0 ? '-' : ''
  const digits = getNumberFormat({ minimumFractionDigits: shownDecimals, maximumFractionDigits: shownDecimals }).format(
    Math.abs(value),
  )
  const whole = shownDecimals ? digits.slice(0, -shownDecimals - 1) : digits
  const number = { whole, cents: digits.slice(whole.length), code: isCodeRequested || isShared ? code : '' }
  if (RIGHT_TO_LEFT.test(sign) || SYMBOLS_AFTER_NUMBER.test(sign))
    return { ...number, whole: minus + whole, sign: `\u00a0${sign}`, isSymbolAfter: true }
  // only a currency code in place of a symbol is separated by a space: "KRW 500", but "RM500"
  return { ...number, sign: minus + sign + (/[a-z]{3}$/i.test(sign) ? '\u00a0' : ''), isSymbolAfter: false }
}

/** Formats an amount with its currency: "$3,354.00". Returns an empty text if the amount is missing or not a number. */
export function formatMoney(amount: unknown, currency?: MoneyCurrency, options?: MoneyOptions) {
  const parts = getMoneyParts(amount, currency, options)
  if (!parts) return ''
  const { sign, isSymbolAfter, whole, cents, code } = parts
  const text = (isSymbolAfter ? whole + cents + sign : sign + whole + cents) + (code && `\u00a0${code}`)
  // isolated, because surrounding right-to-left text would reorder it
  return RIGHT_TO_LEFT.test(sign) || getDirection(translator.locale) === 'rtl' ? `\u2066${text}\u2069` : text
}

/**
 * Formats the price of a trade offer as the trader entered it: "USD$" and "10 - 20", or "1,200.50". Returns `undefined`
 * if there is no amount.
 */
export function formatOfferPrice({ sign, code }: { sign?: Text; code?: Text }, ...amounts: Text[]) {
  const filledAmounts = amounts.map(trimText).filter(Boolean)
  return filledAmounts.length
    ? { currency: trimText(code) + trimText(sign), amount: filledAmounts.join(' - ') }
    : undefined
}
