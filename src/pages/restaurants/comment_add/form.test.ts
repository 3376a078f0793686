/*
 * Checks the price and average score that a review submits.
 */
import { expect, test } from 'vitest'
import { selectCity } from '@/services/place/currentCity'
import { getAverageScore, getPlausiblePrice, isYuan } from './form'

// In yuan, 5 is raised to 10, 800 is lowered to 500, and 0 or unreadable text becomes 50. Other
// currencies have no limits and give an empty string instead of a default.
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
])('with the currency symbol %s, the price "%s" is submitted as %j', (priceSymbol, input, price) =>
  expect(getPlausiblePrice(input, isYuan(priceSymbol))).toBe(price),
)

test('in a Japanese city, the symbol ¥ means yen, and the price is not limited', () => {
  selectCity({ cityId: 18, name: 'Tokyo', countryCode: 'JP' })
  // As yuan, this price would be cut to 500.
  expect(getPlausiblePrice('1500', isYuan('¥'))).toBe(1500)
})

// Averages are rounded to whole stars: 13 / 3 = 4.33 gives 4, 14 / 3 = 4.67 gives 5.
test.each([
  [1, 1, 2, 1],
  [4, 4, 5, 4],
  [4, 5, 5, 5],
])('the average of %d, %d and %d stars is %d', (foodScore, serviceScore, environmentScore, average) =>
  expect(getAverageScore({ foodScore, serviceScore, environmentScore })).toBe(average),
)
