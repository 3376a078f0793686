import { existsSync } from 'node:fs'
import { beforeEach, expect, test, vi } from 'vitest'
import { CURRENCY_LIST, formatPrice, formatPriceSimple, getCurrencyByCode, type PriceOptions } from './currencyList'

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

test('every currency has a flag picture and can be formatted', () => {
  expect(CURRENCY_LIST).toHaveLength(48)
  expect(CURRENCY_LIST.filter(({ flagUrl }) => !existsSync(`public${flagUrl}`))).toEqual([])
  expect(CURRENCY_LIST.filter(({ code }) => !/[1١১]/.test(formatPrice(1, code)))).toEqual([])
  expect(console.warn).not.toHaveBeenCalled()
})

test('currencies are found by their code in upper or lower case; the default is US dollars', () => {
  expect(['eur', undefined, '', 'XYZ'].map(code => getCurrencyByCode(code).code)).toEqual(['EUR', 'USD', 'USD', 'USD'])
})

const plain = { useIntl: false } satisfies PriceOptions
const padded = { useIntl: false, minDecimals: 2 } satisfies PriceOptions

test.each<[number, string, PriceOptions | undefined, string]>([
  [1234.5, 'USD', plain, '$1,234.5'],
  [1234.567, 'USD', plain, '$1,234.57'],
  [1234.5, 'SAR', plain, '1,234.5 ﷼'],
  [5, 'CHF', plain, 'Fr5'],
  [5, 'KRW', plain, '$5'],
  [12, 'USD', padded, '$12.00'],
  [12, 'USD', { ...padded, trimZeros: true }, '$12'],
  [12.5, 'EUR', { ...padded, trimZeros: true }, '€12.5'],
  [100, 'EUR', { ...plain, trimZeros: true }, '€100'],
  [1234.5, 'EUR', undefined, '1.234,5\u00a0€'],
  [5, '', undefined, '$5'],
  [5, 'US', undefined, '$5'],
  ['12' as never, 'USD', undefined, 'Price unknown'],
  [Number.NaN, 'USD', { fallback: 'Ask for the price' }, 'Ask for the price'],
  [7, 'USD', { minDecimals: 4, maxDecimals: 2 }, '7'],
])('%j in %j with %j is %s', (amount, code, options, shown) => {
  expect(formatPrice(amount, code, options)).toBe(shown)
})

test('`formatPriceSimple` does not format the number', () => {
  expect([formatPriceSimple(1234.5), formatPriceSimple(12, 'XYZ'), formatPriceSimple(Number.NaN)]).toEqual([
    '$1234.5',
    '$12',
    'Price unknown',
  ])
})
