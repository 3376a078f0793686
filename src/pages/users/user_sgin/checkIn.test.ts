import { expect, test } from 'vitest'
import { toFourDigits, getNextCycleDay, getNextReward, formatPoints } from './checkIn'

const WEEK = [5, 10, 15, 20, 25, 30, 60]

test.each([
  [WEEK, 0, 5, 1],
  [WEEK, 3, 20, 4],
  [WEEK, 6, 60, 7],
  // a new cycle begins
  [WEEK, 7, 5, 1],
  [[], 0, 10, 1],
  [[], 4, 10, 5],
])(
  'with the rewards %j, after day %i, the next check-in earns %i points and completes day %i',
  (rewards, streak, reward, day) => {
    expect([getNextReward(rewards, streak), getNextCycleDay(rewards.length, streak)]).toEqual([reward, day])
  },
)

test('days are formatted with four digits, and more than 9999 points in units of ten thousand', () => {
  expect([7, 24, 12345].map(toFourDigits)).toEqual(['0007', '0024', '2345'])
  expect([undefined, 0, 9999, 10_000, 12_345].map(formatPoints)).toEqual(['0', '0', '9999', '1.0w', '1.2w'])
})
