import { beforeEach, expect, test, vi } from 'vitest'
import { getPosition } from '@/platform/position'
import { locationCache } from '@/utils/storage/cache'
import { createPositionTracker, findPosition, getLastPosition, type PositionPurpose } from './position'

vi.mock('@/platform/position', () => ({ getPosition: vi.fn() }))
const getPositionMock = vi.mocked(getPosition)

const OLD_POSITION = { latitude: 3.1, longitude: 101.6 }
const NEW_POSITION = { latitude: 34.2, longitude: 108.9 }

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  getPositionMock.mockReset().mockResolvedValue(NEW_POSITION)
  locationCache.cacheLocation(OLD_POSITION.latitude, OLD_POSITION.longitude)
})

test.each<[PositionPurpose, minutes: number]>([
  ['city', 30],
  ['distances', 15],
  ['distance', 10],
])('for the purpose "%s", a position is reused for %d minutes', async (purpose, minutes) => {
  vi.advanceTimersByTime(minutes * 60_000)
  expect(await findPosition(purpose)).toMatchObject(OLD_POSITION)
  vi.advanceTimersByTime(1)
  expect(getLastPosition(purpose)).toBeUndefined()
  expect(await findPosition(purpose)).toEqual(NEW_POSITION)
  expect(getLastPosition(purpose)).toMatchObject(NEW_POSITION)
})

test('the purpose "here" always requests a new position, and a failure keeps the last one', async () => {
  expect(await findPosition('here')).toEqual(NEW_POSITION)
  getPositionMock.mockRejectedValue(new Error('denied'))
  await expect(findPosition('here')).rejects.toThrow('denied')
  expect(getLastPosition()).toMatchObject(NEW_POSITION)
})

test('simultaneous requests share one result, unless one needs a more precise position', async () => {
  vi.advanceTimersByTime(31 * 60_000)
  await Promise.all([findPosition('city'), findPosition('here'), findPosition('distances'), findPosition('city')])
  expect(getPositionMock.mock.calls.map(([{ precise }]) => precise)).toEqual([undefined, true])
})

test('distances are reloaded only if the position has changed, even if another screen has located the phone', async () => {
  const tracker = createPositionTracker('distances')
  expect(await tracker.update()).toBe(false)
  await findPosition('here')
  expect([await tracker.update(), tracker.get()]).toEqual([true, expect.objectContaining(NEW_POSITION)])
  expect(await tracker.update()).toBe(false)
})

test('if the phone cannot be located, distances are measured from where it was within the last half hour', async () => {
  const tracker = createPositionTracker('distance')
  getPositionMock.mockRejectedValue(new Error('no signal'))
  vi.advanceTimersByTime(30 * 60_000)
  expect([await tracker.update(), tracker.get()]).toEqual([false, expect.objectContaining(OLD_POSITION)])
  vi.advanceTimersByTime(1)
  expect([await tracker.update(), tracker.get()]).toEqual([true, undefined])
})
