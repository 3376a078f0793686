/*
 * Checks the header verification of the sandbox with headers that the app's own function creates.
 * Each case signs at one time, optionally replaces a header, and verifies at the fixed time `now`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { config } from '@/config/app'
import { storage } from '../src/utils/storage/cache'
import { createAppDataHeaders } from '../src/utils/server/signedHeader'
import { findHeaderError } from './protocol'

const DAY = 86_400_000
const now = Date.UTC(2027, 0, 1)
afterEach(() => void vi.useRealTimers())

/** Returns the sandbox's error for a signed request that is too old or was modified. */
function getHeaderError(changed: Record<string, string>, age = 0, key = config.SECRET_KEY) {
  // Only Date is faked. The clock is set back by `age` for signing and then moved to `now`, which
  // `findHeaderError` reads as its default time; a negative age gives a header from the future.
  vi.useFakeTimers({ toFake: ['Date'], now: now - age })
  const headers = new Headers({ ...createAppDataHeaders(), ...changed })
  vi.setSystemTime(now)
  return findHeaderError(headers, key)
}

test('a signed header is valid for one day, and only if it was not modified', () => {
  storage.setItem('deviceId', 'kept')
  expect([getHeaderError({}), getHeaderError({}, DAY - 1), getHeaderError({}, 1 - DAY)]).toEqual([
    undefined,
    undefined,
    undefined,
  ])
  expect([getHeaderError({}, DAY), getHeaderError({}, -DAY)]).toEqual(['X-App-Data is stale', 'X-App-Data is stale'])
  expect(getHeaderError({ REQUEST_TIME: String(now - 1) })).toBe('REQUEST_TIME differs from X-App-Data')
  expect(getHeaderError({ 'X-App-Data': '' })).toBe('X-App-Data is missing')
  expect(getHeaderError({ 'X-App-Data': 'garbled' })).toBe('X-App-Data cannot be read')
  expect(getHeaderError({}, 0, 'AnotherKeyThatIsNotTheAppsOwn001')).toBe('X-App-Data cannot be read')
})
