import { expect, test } from 'vitest'
import { getTimeLeft } from './now'

const HOUR_MS = 3_600_000

test.each([
  ['days are converted to hours by default', 77 * HOUR_MS + 65_000, false, '77:01:05', 0],
  ['days are separate with `withDays`', 77 * HOUR_MS + 65_000, true, '05:01:05', 3],
  ['less than 24 hours are 0 days', 23 * HOUR_MS, true, '23:00:00', 0],
  ['seconds are rounded up', 400, false, '00:00:01', 0],
  ['the remaining time is never negative', -5 * HOUR_MS, true, '00:00:00', 0],
])('%s', (_, left, withDays, clock, days) => {
  const shown = getTimeLeft(1_800_000_000_000 + left, 1_800_000_000_000, withDays)
  expect([shown.clock.join(':'), shown.days]).toEqual([clock, days])
})
