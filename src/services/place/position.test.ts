import { beforeEach, expect, test, vi } from 'vitest'
import { getPosition } from '@/platform/position'
import { locationCache } from '@/utils/storage/cache'
import { createPositionTracker, findPosition, getLastPosition, type PositionPurpose } from './position'

vi.mock('@/platform/position', () => ({ getPosition: vi.fn() }))
const phone = vi.mocked(getPosition)

const OLD = { latitude: 3.1, longitude: 101.6 }
const NEW = { latitude: 34.2, longitude: 108.9 }

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  phone.mockReset().mockResolvedValue(NEW)
  locationCache.cacheLocation(OLD.latitude, OLD.longitude)
})

test.each<[PositionPurpose, minutes: number]>([
  ['city', 30],
  ['distances', 15],
  ['distance', 10],
])('for the %s a position serves %d minutes', async (purpose, minutes) => {
  vi.advanceTimersByTime(minutes * 60_000)
  expect(await findPosition(purpose)).toMatchObject(OLD)
  vi.advanceTimersByTime(1)
  expect(getLastPosition(purpose)).toBeUndefined()
  expect(await findPosition(purpose)).toEqual(NEW)
  expect(getLastPosition(purpose)).toMatchObject(NEW)
})

test('where the user stands is always asked for anew; without an answer the old position is still there for those who can use it', async () => {
  expect(await findPosition('here')).toEqual(NEW)
  phone.mockRejectedValue(new Error('denied'))
  await expect(findPosition('here')).rejects.toThrow('denied')
  expect(getLastPosition()).toMatchObject(NEW)
})

test('a precise question is not answered by a rough one; otherwise one question serves all', async () => {
  vi.advanceTimersByTime(31 * 60_000)
  await Promise.all([findPosition('city'), findPosition('here'), findPosition('distances'), findPosition('city')])
  expect(phone.mock.calls.map(([{ precise }]) => precise)).toEqual([undefined, true])
})

test('distances are loaded again only if the position has changed, whichever screen has found it', async () => {
  const tracker = createPositionTracker('distances')
  expect(await tracker.update()).toBe(false)
  await findPosition('here')
  expect([await tracker.update(), tracker.get()]).toEqual([true, expect.objectContaining(NEW)])
  expect(await tracker.update()).toBe(false)
})
