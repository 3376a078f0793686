import { expect, test } from 'vitest'
import { digitsOf, nextDay, nextReward, shortPoints } from './signIn'

const WEEK = [5, 10, 15, 20, 25, 30, 60]

test.each([
  [WEEK, 0, 5, 1],
  [WEEK, 3, 20, 4],
  [WEEK, 6, 60, 7],
  // a new cycle begins
  [WEEK, 7, 5, 1],
  [[], 0, 10, 1],
])('with %j, after day %i, another sign-in brings %i points and leads to day %i', (rewards, streak, reward, day) => {
  expect([nextReward(rewards, streak), nextDay(rewards.length, streak)]).toEqual([reward, day])
})

test('days have four digits, and many points a short form', () => {
  expect([7, 24, 12345].map(digitsOf)).toEqual(['0007', '0024', '2345'])
  expect([undefined, 0, 9999, 10_000, 12_345].map(shortPoints)).toEqual(['0', '0', '9999', '1.0w', '1.2w'])
})
