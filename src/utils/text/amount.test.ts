import { afterEach, expect, test } from 'vitest'
import { translator } from '@/locale/translator'
import { validateAmount, parseAmount, validatePaymentAmount } from './amount'

afterEach(() => translator.setLocale('en'))

test.each([
  ['12', '12'],
  [' 1 500 ', '1500'],
  ['1,5', '1.5'],
  ['.5', '0.5'],
  ['12.', '12'],
  ['0,125', '0.125'],
  ['1.250', '1.250'],
  ['1,234,567', '1234567'],
  ['1,234.50', '1234.50'],
  ['1.234,50', '1234.50'],
  ['1.234.567,5', '1234567.5'],
  ['١٢٫٥', '12.5'],
  ['١٬٥٠٠', '1500'],
  ['۱۲', '12'],
  ['1 234 567,5', '1234567.5'],
  ["1'500.50", '1500.50'],
  ['12,34,567.50', '1234567.50'],
  ['१,५०,०००', '150000'],
  ['\u2066500\u2069', '500'],
])('"%s" is %s', (typed, amount) => expect([parseAmount(typed), validateAmount(typed)]).toEqual([amount, undefined]))

test.each(['', '-5', '1e3', 'ten', '12 kg', ',', '1,2,3', '12,34.5,6', '12 50', '1٬5', '1.500 000'])(
  '"%s" is not a number',
  typed => {
    expect([parseAmount(typed), validateAmount(typed)]).toEqual(['', 'Please enter a number, such as 12.5'])
  },
)

test.each<[string, number, string, string | undefined]>([
  // ambiguous: thousands or a fraction
  ['1.500', 2, '', '“1.500” can be read in two ways. Please write 1500 or 1.5'],
  ['12.345', 2, '', '“12.345” can be read in two ways. Please write 12345 or 12.35'],
  ['0.500', 2, '0.500', undefined],
  ['12.345', 3, '12.345', undefined],
  ['1,500', 3, '', '“1,500” can be read in two ways. Please write 1500 or 1.5'],
  ['1.500', 0, '1500', undefined],
  ['0.505', 2, '0.505', 'The smallest amount in this currency is 0.01'],
  ['12.5', 0, '12.5', 'The smallest amount in this currency is 1'],
])('the payment "%s" in a currency with %i decimals is "%s": %s', (typed, decimals, amount, fault) => {
  expect([parseAmount(typed, decimals), validatePaymentAmount(typed, decimals)]).toEqual([amount, fault])
})

test('ambiguous numbers are rejected with both unambiguous spellings', async () => {
  expect(validateAmount('1,500')).toBe('“1,500” can be read in two ways. Please write 1500 or 1.5')
  expect(validateAmount('2,125')).toContain('2125 or 2.1250')
  expect([parseAmount('1,500'), parseAmount('2.1250')]).toEqual(['', '2.1250'])
  await translator.setLocale('de')
  expect(validateAmount('1.500')).toContain('1500 oder 1,5')
  expect([parseAmount('1.500'), parseAmount('1,5'), parseAmount('2.1250')]).toEqual(['', '1.5', '2.1250'])
  expect([parseAmount('2,125', 3), parseAmount('2.125', 3)]).toEqual(['2.125', ''])
})
