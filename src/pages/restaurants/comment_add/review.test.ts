/*
 * Checks how typed prices and star ratings become the values of a review.
 */
import { expect, test } from 'vitest'
import { selectCity } from '@/services/place/currentCity'
import { isYuan, likelyPrice, meanScore } from './review'

// Empty input stays empty even in yuan; the default of 50 replaces only input that yields no
// positive price. Comma, point and Arabic decimal separators are all covered.
test.each([
  ['¥', '', ''],
  ['¥', '0', 50],
  ['¥', 'abc', 50],
  ['¥', '5', 10],
  ['¥', '800', 500],
  ['¥', '12.5', 12.5],
  ['¥', '12,5', 12.5],
  ['¥', '٢٥', 25],
  ['RM', '5', 5],
  ['Rp', '45000', 45_000],
  ['Rp', '45.000,50', 45_000.5],
  ['€', '12٫50', 12.5],
  ['€', 'abc', ''],
])('in %s a price of "%s" counts as %j', (sign, typed, price) => expect(likelyPrice(typed, isYuan(sign))).toBe(price))

test('in a Japanese city the sign of the yuan is that of the yen', () => {
  // The country code makes isYuan false although the symbol matches.
  selectCity({ cityId: 18, name: 'Tokyo', countryCode: 'JP' })
  expect(likelyPrice('1500', isYuan('¥'))).toBe(1500)
})

// The sum is divided by three and rounded, so 4 / 3 makes 1.
test.each([
  [1, 1, 2, 1],
  [4, 4, 5, 4],
  [4, 5, 5, 5],
])('%d, %d and %d stars make %d', (foodScore, serviceScore, environmentScore, mean) => expect(meanScore({ foodScore, serviceScore, environmentScore })).toBe(mean))
