import { expect, test } from 'vitest'
import { formatCount, formatDuration } from './numbers'

test('large counts are shortened, and durations are formatted as minutes and seconds', () => {
  expect([147, 999, 1000, 6700, 999_999, 1_250_000].map(formatCount)).toEqual([
    '147',
    '999',
    '1.0K',
    '6.7K',
    '1000.0K',
    '1.3M',
  ])
  expect([0, 9.9, 75, 6000].map(formatDuration)).toEqual(['00:00', '00:09', '01:15', '100:00'])
})
