import { afterEach, expect, test, vi } from 'vitest'
import { config } from '@/config/app'
import { storage } from '../src/utils/storage/cache'
import { createSignedHeaders } from '../src/utils/server/signedHeader'
import { headerFault } from './protocol'

const DAY = 86_400_000
const now = Date.UTC(2027, 0, 1)
afterEach(() => void vi.useRealTimers())

/** Returns the sandbox's error for a signed request that is too old or was modified. */
function faultOf(changed: Record<string, string>, age = 0, key = config.SECRET_KEY) {
  vi.useFakeTimers({ toFake: ['Date'], now: now - age })
  const headers = new Headers({ ...createSignedHeaders(), ...changed })
  vi.setSystemTime(now)
  return headerFault(headers, key)
}

test('a call is taken for a day, and only as the app sealed it', () => {
  storage.setItem('deviceId', 'kept')
  expect([faultOf({}), faultOf({}, DAY - 1), faultOf({}, 1 - DAY)]).toEqual([undefined, undefined, undefined])
  expect([faultOf({}, DAY), faultOf({}, -DAY)]).toEqual(['X-App-Data is stale', 'X-App-Data is stale'])
  expect(faultOf({ REQUEST_TIME: String(now - 1) })).toBe('REQUEST_TIME differs from X-App-Data')
  expect(faultOf({ 'X-App-Data': '' })).toBe('X-App-Data is missing')
  expect(faultOf({ 'X-App-Data': 'garbled' })).toBe('X-App-Data cannot be read')
  expect(faultOf({}, 0, 'AnotherKeyThatIsNotTheAppsOwn001')).toBe('X-App-Data cannot be read')
})
