import { expect, test } from 'vitest'
import { amount, likelyPrice, meanScore } from './review'

test.each([
  ['', 50],
  ['0', 50],
  ['abc', 50],
  ['5', 10],
  ['800', 500],
  ['12.5', 12.5],
  ['12,5', 12.5],
  ['٢٥', 25],
])('a price of "%s" counts as %d', (typed, price) => expect(likelyPrice(amount(typed))).toBe(price))

test.each([
  [1, 1, 2, 1],
  [4, 4, 5, 4],
  [4, 5, 5, 5],
])('%d, %d and %d stars make %d', (foodScore, serviceScore, environmentScore, mean) => expect(meanScore({ foodScore, serviceScore, environmentScore })).toBe(mean))
