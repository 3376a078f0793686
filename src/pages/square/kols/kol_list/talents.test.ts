import { expect, test } from 'vitest'
import { ranked, talentAvatar } from './talents'

test('the approved talents of one type stand by rank, equal ones as the server sent them', () => {
  const rows = [
    [5, 'FOOD', 1],
    [9, 'FOOD', 1],
    [undefined, 'FOOD', 1],
    [99, 'TRAVEL', 1],
    [98, 'FOOD', 0],
    [9, 'FOOD', 1],
  ] as const
  const talents = rows.map(([rank, type, status], userId) => ({ userId, rank, type, status }))
  expect(ranked(talents, 'FOOD').map(({ userId }) => userId)).toEqual([1, 5, 0, 2])
})

test.each([
  ['马国强', '强', 'hsl(289, 70%, 55%)'],
  ['hana', 'H', 'hsl(348, 70%, 55%)'],
  [undefined, '', 'hsl(0, 70%, 55%)'],
])('the avatar of %j', (name, initial, bgColor) => {
  expect(talentAvatar(name)).toEqual({ initial, bgColor })
})
