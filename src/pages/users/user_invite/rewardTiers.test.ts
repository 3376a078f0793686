import { expect, test } from 'vitest'
import { getInvitePercent, getRewardTier } from './rewardTiers'

test.each([
  [0, 1, 200],
  [10, 1, 200],
  [11, 2, 100],
  [20, 2, 100],
  [21, 3, 50],
  [500, 3, 50],
])('with %d invited friends, the reward tier is %d with %d points per friend', (invitedCount, phase, points) =>
  expect(getRewardTier(invitedCount)).toMatchObject({ phase, points }),
)

test.each([
  [3, 10, 30],
  [15, 10, 100],
  [4, 0, 0],
])('%d of at most %d invited friends are %d percent', (invitedCount, maxCount, percent) =>
  expect(getInvitePercent(invitedCount, maxCount)).toBe(percent),
)
