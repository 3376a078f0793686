import { expect, test } from 'vitest'
import { getLevelProgress } from './levelProgress'

test.each([
  { experience: 300, currentLevel: 100, percent: 50 },
  { experience: 0, currentLevel: 0, percent: 12.5 },
  { experience: 1000, currentLevel: 1000, percent: 87.5 },
  { experience: 1200, currentLevel: 1000, percent: 100 },
])('$experience points fill $percent % of the progress bar', ({ experience, ...expected }) => {
  expect(getLevelProgress([0, 100, 500, 1000], experience)).toEqual(expected)
})

test('the progress bar is empty before the first level, and if there are no levels', () => {
  expect([getLevelProgress([50, 100], 49), getLevelProgress([], 300)]).toEqual(
    Array(2).fill({ currentLevel: undefined, percent: 0 }),
  )
})
