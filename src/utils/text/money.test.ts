import { afterEach, expect, test, vi } from 'vitest'
import { platformStorage } from '@/platform/storage'
import { translator } from '@/locale/translator'
import { money, moneyParts, offerPrice, setDisplayCurrency, type MoneyCurrency } from './money'

afterEach(async () => void (await translator.setLocale('en')))

test.each<[unknown, MoneyCurrency, string]>([
  [3354, 'USD', '$3,354.00'],
  ['24.9', 'usd', '$24.90'],
  // taken up to whole cents, on the decimal digits
  [12.301, 'EUR', '€12.31'],
  [1.15, 'EUR', '€1.15'],
  [-12.305, 'EUR', '-€12.30'],
  [0.07, 'RMB', '¥0.07'],
  [0, 'AUD', 'A$0.00'],
  [500, 'MYR', 'RM500.00'],
  [99, 'SEK', '99.00\u00a0kr'],
  [99, 'SAR', '\u206699.00\u00a0﷼\u2069'],
  [1e12, 'XAF', 'XAF\u00a01,000,000,000,000.00'],
  // the record's own sign wins over its code
  [45, { sign: 'S$', code: 'SGD' }, 'S$45.00'],
  [45, { sign: ' ', code: 'SGD' }, '$45.00'],
  ...['', ' ', 'ask us', null, undefined, Number.NaN, Infinity, {}, [], true].map((none): [unknown, string, string] => [none, 'USD', '']),
])('%j in %j is %j', (amount, currency, text) => {
  expect(money(amount, currency)).toBe(text)
})

test('a large price gets its pieces, without cents where none are needed', () => {
  expect(moneyParts(1290, { sign: '$', code: 'USD' }, { short: true })).toEqual({ sign: '$', signAfter: false, whole: '1,290', cents: '', code: 'USD' })
  expect(moneyParts(-12.5, 'SEK', { short: true })).toEqual({ sign: '\u00a0kr', signAfter: true, whole: '-12', cents: '.50', code: 'SEK' })
  expect(moneyParts('', 'USD')).toBeUndefined()
})

test("without a currency of its own an amount is in the user's, whatever the language; only then in the language's", async () => {
  await translator.setLocale('ms-MY')
  expect(money(5)).toBe('RM5.00')
  vi.spyOn(platformStorage, 'set').mockImplementation(() => {})
  setDisplayCurrency({ code: 'GBP', symbol: '£', flagUrl: '' })
  expect(money(5, { sign: null })).toBe('£5.00')
  expect(money(5, 'USD')).toBe('$5.00')
  await translator.setLocale('ar')
  expect(money(5)).toBe('\u2066£5.00\u2069')
})

test('a trade offer keeps the currency and the decimals that it came with', () => {
  expect(offerPrice({ code: 'USD', sign: '$' }, 4.2, '20')).toEqual({ currency: 'USD$', amount: '4.2 - 20' })
  expect(offerPrice({}, 12, null)).toEqual({ currency: '', amount: '12' })
  expect(offerPrice({ code: 'USD' }, undefined, 'ask')).toBeUndefined()
})
