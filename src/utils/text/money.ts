import { shallowRef } from 'vue'
import type { CurrencyChoice } from '@/api/country'
import { CacheKeys } from '@/config/stored'
import { getDirection } from '@/locale/language'
import { translator } from '@/locale/translator'
import { readRecord, writeRecord } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'
import { or, record, text, type Reader } from '@/utils/server/read'
import { CURRENCY_SYMBOLS, getCurrencyDecimals } from './currencySymbols'
import { getNumberFormat } from './numbers'

type Text = string | null | undefined

/**
 * What a record says about its currency, else the record that it was made from: `line.currency || order.currency`. Where
 * neither names a code it is yuan, in which the shop and the bookings count. Whoever knows a sign alone gives `{ sign }`;
 * without one, the amount stands alone.
 */
export type MoneyCurrency = Text | { sign?: Text; code?: Text }

export interface MoneyOptions {
  /** "$12" in place of "$12.00"; "$12.50" stays. */
  short?: boolean
  /** Names the currency as well ("$3,354.00 USD"): for the main total of a screen. */
  code?: boolean
}

/** An amount in its pieces. They join without a blank: `sign + whole + cents`, or `whole + cents + sign` where `signAfter` is set. */
export interface MoneyParts {
  sign: string
  isSymbolAfter: boolean
  /** "3,354" */
  whole: string
  /** ".00", or empty */
  cents: string
  /** "HKD", to stand behind it all: asked for, or needed because the sign alone means another currency. */
  code: string
}

const chosen = shallowRef<CurrencyChoice>()
clearOnUserChange(() => (chosen.value = undefined))
export const currencyChoice: Reader<CurrencyChoice> = record({ code: text, symbol: text, flagUrl: or(text, '') })

/** The currency that the user prefers, as the server is told. No amount is in it unless its record says so. */
export const getPreferredCurrency = () => chosen.value ?? readRecord(CacheKeys.USER_CURRENCY, currencyChoice) ?? readRecord(CacheKeys.DEFAULT_CURRENCY, currencyChoice)

export function setPreferredCurrency(choice: CurrencyChoice) {
  chosen.value = choice
  writeRecord(CacheKeys.USER_CURRENCY, choice)
}

/** Signs that tell more than those of the currency list. */
const SIGNS: Record<string, string> = { AUD: 'A$', CAD: 'C$' }

/** What the signs that several currencies share mean by themselves; some mean none. */
const ALONE: Record<string, string> = { $: 'USD', '¥': 'CNY', '£': 'GBP', '﷼': 'SAR', kr: '', Sh: '' }

const clean = (text: Text) => (typeof text === 'string' ? text.trim() : '')

function findCurrency(currency: MoneyCurrency) {
  const named = currency && typeof currency === 'object' ? currency : { code: clean(currency) || 'CNY' }
  const code = clean(named.code).toUpperCase().replace(/^RMB$/, 'CNY')
  const sign = clean(named.sign).replace('￥', '¥') || SIGNS[code] || CURRENCY_SYMBOLS[code]
  return sign ? { sign, code, isShared: (ALONE[sign] ?? code) !== code } : { sign: code, code: '' }
}

/** Taken up to so many decimals; nothing where there is no number. */
function takenUp(amount: unknown, decimals: number) {
  const number = typeof amount === 'number' || clean(amount as Text) ? Number(amount) : Number.NaN
  // on the decimal digits: 1.15 * 100 is a little less than 115
  const smallest = Math.ceil(Number(`${number}e${decimals}`))
  return Number.isSafeInteger(smallest) ? smallest / 10 ** decimals : undefined
}

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb50-\ufefc]/
const AFTER_THE_NUMBER = /^(kr|zł|Ft|Kč)$/

/** An amount for a price that is drawn in several sizes; nothing where the amount is missing or no number. */
export function getMoneyParts(amount: unknown, currency?: MoneyCurrency, { short, code: asked }: MoneyOptions = {}): MoneyParts | undefined {
  const { sign, code, isShared } = findCurrency(currency)
  const own = getCurrencyDecimals(code)
  // hundredths of a yen are shown where the server sends them
  const decimals = own || 2
  const value = takenUp(amount, decimals)
  if (value === undefined) return undefined
  const shown = Number.isInteger(value) && (short || !own) ? 0 : decimals
  const minus = value < 0 ? '-' : ''
  const digits = getNumberFormat({ minimumFractionDigits: shown, maximumFractionDigits: shown }).format(Math.abs(value))
  const whole = shown ? digits.slice(0, -shown - 1) : digits
  const number = { whole, cents: digits.slice(whole.length), code: asked || isShared ? code : '' }
  if (RIGHT_TO_LEFT.test(sign) || AFTER_THE_NUMBER.test(sign)) return { ...number, whole: minus + whole, sign: `\u00a0${sign}`, isSymbolAfter: true }
  // a word stands apart from the number
  return { ...number, sign: minus + sign + (/[a-z]{3}$/i.test(sign) ? '\u00a0' : ''), isSymbolAfter: false }
}

/** An amount with its currency, for a line or a sentence: "$3,354.00". Empty where the amount is missing or no number. */
export function money(amount: unknown, currency?: MoneyCurrency, options?: MoneyOptions) {
  const parts = getMoneyParts(amount, currency, options)
  if (!parts) return ''
  const { sign, isSymbolAfter: isSymbolAfter, whole, cents, code } = parts
  const text = (isSymbolAfter ? whole + cents + sign : sign + whole + cents) + (code && `\u00a0${code}`)
  // set apart, or the words around it would turn it
  return RIGHT_TO_LEFT.test(sign) || getDirection(translator.locale) === 'rtl' ? `\u2066${text}\u2069` : text
}

/**
 * What a trade offer asks, as the trader wrote it: "USD$" and "10 - 20", or "1,200.50". Without a currency of its own the
 * amounts stand alone; nothing where there is no amount.
 */
export function formatOfferPrice({ sign, code }: { sign?: Text; code?: Text }, ...amounts: Text[]) {
  const known = amounts.map(clean).filter(Boolean)
  return known.length ? { currency: clean(code) + clean(sign), amount: known.join(' - ') } : undefined
}
