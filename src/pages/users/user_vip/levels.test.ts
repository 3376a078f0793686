import { expect, test } from 'vitest'
import { standing } from './levels'

test.each([
  { experience: 300, mark: 100, percent: 50 },
  { experience: 0, mark: 0, percent: 12.5 },
  { experience: 1000, mark: 1000, percent: 87.5 },
  { experience: 1200, mark: 1000, percent: 100 },
])('$experience points fill $percent %', ({ experience, ...expected }) => {
  expect(standing([0, 100, 500, 1000], experience)).toEqual(expected)
})

test('before the first level, and without any, the bar is empty', () => {
  expect([standing([50, 100], 49), standing([], 300)]).toEqual(Array(2).fill({ mark: undefined, percent: 0 }))
})
