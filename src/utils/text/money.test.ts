import { afterEach, expect, test, vi } from 'vitest'
import { platformStorage } from '@/platform/storage'
import { translator, type Language } from '@/locale/translator'
import { clearUserData } from '@/utils/storage/personal'
import {
  formatMoney,
  getMoneyParts,
  formatOfferPrice,
  getPreferredCurrency,
  setPreferredCurrency,
  type MoneyCurrency,
} from './money'

afterEach(async () => void (await translator.setLocale('en')))

test.each<[unknown, MoneyCurrency, string]>([
  [3354, 'USD', '$3,354.00'],
  ['24.9', 'usd', '$24.90'],
  // rounded up to whole cents
  [12.301, 'EUR', '€12.31'],
  [1.15, 'EUR', '€1.15'],
  [-12.305, 'EUR', '-€12.30'],
  [0.07, 'RMB', '¥0.07'],
  [0, 'AUD', 'A$0.00'],
  [500, 'MYR', 'RM500.00'],
  [99, 'SAR', '\u206699.00\u00a0﷼\u2069'],
  [1e12, 'XAF', 'XAF\u00a01,000,000,000,000.00'],
  // a shared symbol is shown with the currency code, except for its most common currency
  [5000, 'HKD', '$5,000.00\u00a0HKD'],
  [99, 'SEK', '99.00\u00a0kr\u00a0SEK'],
  [45, { sign: '$', code: 'SGD' }, '$45.00\u00a0SGD'],
  [45, { sign: 'S$', code: 'SGD' }, 'S$45.00'],
  [45, { sign: '￥', code: 'CNY' }, '¥45.00'],
  // currencies without decimals or with three; fractions of a yen from the server are shown
  [25_998, 'JPY', '¥25,998\u00a0JPY'],
  [25_997.4, 'JPY', '¥25,997.40\u00a0JPY'],
  [12.3405, 'KWD', '\u206612.341\u00a0د.ك\u2069'],
  [5, 'OMR', '\u20665.000\u00a0﷼\u00a0OMR\u2069'],
  // yuan is the default currency; unknown symbols are not invented
  [6.3, undefined, '¥6.30'],
  [6.3, ' ', '¥6.30'],
  [45, { sign: undefined }, '45.00'],
  ...['', ' ', 'ask us', null, undefined, Number.NaN, Infinity, {}, [], true].map((none): [unknown, string, string] => [
    none,
    'USD',
    '',
  ]),
])('%j in %j is %j', (amount, currency, text) => {
  expect(formatMoney(amount, currency)).toBe(text)
})

test('`getMoneyParts` returns the parts of an amount; short amounts have no zero cents', () => {
  expect(getMoneyParts(1290, 'USD', { short: true, code: true })).toEqual({
    sign: '$',
    isSymbolAfter: false,
    whole: '1,290',
    cents: '',
    code: 'USD',
  })
  expect(getMoneyParts(-12.5, 'EUR', { short: true })).toEqual({
    sign: '-€',
    isSymbolAfter: false,
    whole: '12',
    cents: '.50',
    code: '',
  })
  expect(getMoneyParts('', 'USD')).toBeUndefined()
})

test.each<[Language, string]>([
  ['de', '$124.999.997,50'],
  ['fr-FR', '$124\u202f999\u202f997,50'],
  ['ar', '\u2066$124,999,997.50\u2069'],
])('amounts in %s use the separators of the language', async (language, text) => {
  await translator.setLocale(language)
  vi.spyOn(platformStorage, 'set').mockImplementation(() => {})
  // the preferred currency does not change amounts
  setPreferredCurrency({ code: 'GBP', symbol: '£', flagUrl: '' })
  expect([
    formatMoney(124_999_997.5, 'USD'),
    formatMoney(5)
      .replace(/[\u2066\u2069]/g, '')
      .slice(0, 2),
  ]).toEqual([text, '¥5'])
  // the next user has not selected one
  clearUserData()
  expect(getPreferredCurrency()).toBeUndefined()
})

test('prices of trade offers are shown as the trader entered them', () => {
  expect(formatOfferPrice({ code: 'USD', sign: '$' }, '4.2', '20')).toEqual({ currency: 'USD$', amount: '4.2 - 20' })
  expect(formatOfferPrice({}, '12', null)).toEqual({ currency: '', amount: '12' })
  expect(formatOfferPrice({ code: 'USD' }, '1,200.50', '')).toEqual({ currency: 'USD', amount: '1,200.50' })
  expect(formatOfferPrice({ code: 'USD' }, undefined, ' ')).toBeUndefined()
})
