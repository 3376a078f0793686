import { expect, test } from 'vitest'
import { getAverageStars, formatPercent } from './reviewCounts'

test('percentages have no unnecessary decimals, and average ratings are whole numbers', () => {
  expect([0.57, 0.95, 0.2857, 1, undefined].map(formatPercent)).toEqual(['57%', '95%', '28.57%', '100%', '0%'])
  expect(
    [{ replyStar: 30, sumCount: 7 }, { replyStar: 9, sumCount: 2 }, { sumCount: 0 }, {}].map(getAverageStars),
  ).toEqual([4, 5, 3, 3])
})
