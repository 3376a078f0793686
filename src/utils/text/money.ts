import { shallowRef } from 'vue'
import type { CurrencyChoice } from '@/api/country'
import { CacheKeys } from '@/config/stored'
import { directionOf } from '@/locale/language'
import { lookup, translator } from '@/locale/translator'
import { readRecord, writeRecord } from '@/utils/storage/cache'
import { forgetWithUser } from '@/utils/storage/personal'
import { or, record, text, type Reader } from '@/utils/server/read'
import { CURRENCY_SIGNS } from './currencySigns'

type Text = string | null | undefined

/** What a record says about its currency: the code, or also its own sign. Where its service counts in one: `order.currency || 'CNY'`. */
export type MoneyCurrency = Text | { sign?: Text; code?: Text }

export interface MoneyOptions {
  /** "$12" in place of "$12.00"; "$12.50" stays. */
  short?: boolean
}

/** An amount in its pieces. They join without a blank: `sign + whole + cents`, or `whole + cents + sign` where `signAfter` is set. */
export interface MoneyParts {
  sign: string
  signAfter: boolean
  /** "3,354" */
  whole: string
  /** ".00", or empty */
  cents: string
  /** "USD", to stand beside a main total; empty where it is not known or is the sign already. */
  code: string
}

const chosen = shallowRef<CurrencyChoice>()
forgetWithUser(() => (chosen.value = undefined))
export const currencyChoice: Reader<CurrencyChoice> = record({ code: text, symbol: text, flagUrl: or(text, '') })

/** The currency that the user wants to see amounts in. */
export const displayCurrency = () => chosen.value ?? readRecord(CacheKeys.USER_CURRENCY, currencyChoice) ?? readRecord(CacheKeys.DEFAULT_CURRENCY, currencyChoice)

export function setDisplayCurrency(choice: CurrencyChoice) {
  chosen.value = choice
  writeRecord(CacheKeys.USER_CURRENCY, choice)
}

/** Signs that tell more than those of the currency list. */
const SIGNS: Record<string, string> = { AUD: 'A$', CAD: 'C$' }

const clean = (text: Text) => (typeof text === 'string' ? text.trim() : '')

function findCurrency(currency: MoneyCurrency): { sign: string; code: string } {
  const named = typeof currency === 'object' ? currency : { code: currency }
  const own = { sign: clean(named?.sign), code: clean(named?.code) }
  const code = (own.sign ? own.code : own.code || clean(displayCurrency()?.code)).toUpperCase().replace(/^RMB$/, 'CNY')
  const sign = own.sign || SIGNS[code] || CURRENCY_SIGNS[code]
  if (sign) return { sign, code }
  return { sign: code || (lookup('symbol.currency') as string), code: '' }
}

/** Whole cents, taken up; nothing where there is no number. */
function toCents(amount: unknown) {
  const number = typeof amount === 'number' || clean(amount as Text) ? Number(amount) : Number.NaN
  // on the decimal digits: 1.15 * 100 is a little less than 115
  const cents = Math.ceil(Number(`${number}e2`))
  return Number.isSafeInteger(cents) ? cents : undefined
}

const RIGHT_TO_LEFT = /[\u0590-\u08ff\ufb50-\ufefc]/
const AFTER_THE_NUMBER = /^(kr|zł|Ft|Kč)$/

/** An amount for a price that is drawn in several sizes; nothing where the amount is missing or no number. */
export function moneyParts(amount: unknown, currency?: MoneyCurrency, { short }: MoneyOptions = {}): MoneyParts | undefined {
  const cents = toCents(amount)
  if (cents === undefined) return undefined
  const { sign, code } = findCurrency(currency)
  const minus = cents < 0 ? '-' : ''
  const digits = String(Math.abs(cents)).padStart(3, '0')
  const number = {
    whole: digits.slice(0, -2).replace(/\B(?=(\d{3})+$)/g, ','),
    cents: short && digits.endsWith('00') ? '' : `.${digits.slice(-2)}`,
    code,
  }
  if (RIGHT_TO_LEFT.test(sign) || AFTER_THE_NUMBER.test(sign)) return { ...number, whole: minus + number.whole, sign: `\u00a0${sign}`, signAfter: true }
  // a word stands apart from the number
  return { ...number, sign: minus + sign + (/[a-z]{3}$/i.test(sign) ? '\u00a0' : ''), signAfter: false }
}

/** An amount with its currency, for a line or a sentence: "$3,354.00". Empty where the amount is missing or no number. */
export function money(amount: unknown, currency?: MoneyCurrency, options?: MoneyOptions) {
  const parts = moneyParts(amount, currency, options)
  if (!parts) return ''
  const { sign, signAfter, whole, cents } = parts
  const text = signAfter ? whole + cents + sign : sign + whole + cents
  // set apart, or the words around it would turn it
  return RIGHT_TO_LEFT.test(sign) || directionOf(translator.locale) === 'rtl' ? `\u2066${text}\u2069` : text
}

/**
 * What a trade offer asks, as traders write it: "USD$" and "10 - 20". Without a currency of its own the amounts stand
 * alone, as the reader's would make it another price; nothing where there is no amount.
 */
export function offerPrice({ sign, code }: { sign?: Text; code?: Text }, ...amounts: unknown[]) {
  const known = amounts.filter(amount => toCents(amount) !== undefined)
  return known.length ? { currency: clean(code) + clean(sign), amount: known.join(' - ') } : undefined
}
