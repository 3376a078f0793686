import { expect, test } from 'vitest'
import { getRankedTalents, getTalentAvatar } from './talentRanking'

test('sorts the approved talents of one type by rank, and keeps the order of those with the same rank', () => {
  const rows = [
    [5, 'FOOD', 1],
    [9, 'FOOD', 1],
    [undefined, 'FOOD', 1],
    [99, 'TRAVEL', 1],
    [98, 'FOOD', 0],
    [9, 'FOOD', 1],
  ] as const
  const talents = rows.map(([rank, type, status], userId) => ({ userId, rank, type, status }))
  expect(getRankedTalents(talents, 'FOOD').map(({ userId }) => userId)).toEqual([1, 5, 0, 2])
})

test.each([
  ['马国强', '强', 'hsl(289, 70%, 55%)'],
  ['hana', 'H', 'hsl(348, 70%, 55%)'],
  [undefined, '', 'hsl(0, 70%, 55%)'],
])('the avatar of %j has the initial "%s" and the colour %s', (name, initial, bgColor) => {
  expect(getTalentAvatar(name)).toEqual({ initial, bgColor })
})
