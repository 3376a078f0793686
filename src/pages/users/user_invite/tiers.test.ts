import { expect, test } from 'vitest'
import { progressOf, tierOf } from './tiers'

test.each([
  [0, 1, 200],
  [10, 1, 200],
  [11, 2, 100],
  [20, 2, 100],
  [21, 3, 50],
  [500, 3, 50],
])('after %d friends tier %d holds, with %d points', (invited, phase, points) => expect(tierOf(invited)).toMatchObject({ phase, points }))

test.each([
  [3, 10, 30],
  [15, 10, 100],
  [4, 0, 0],
])('%d of %d friends fill %d percent', (invited, most, percent) => expect(progressOf(invited, most)).toBe(percent))
