import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { record, text } from '@/utils/server/read'
import { Cache, CacheManager, locationCache, readRecord, storage } from './cache'

const DAY_MS = 86_400_000
const regions = (...names: string[]) => names.map(name => ({ name }))

beforeEach(() => void vi.useFakeTimers({ now: new Date('2027-01-01T08:00:00Z') }))
afterEach(() => void vi.useRealTimers())

test('an entry expires after its lifetime, unless it is written again without one', () => {
  Cache.set('cityList', regions('Johor'), DAY_MS)
  vi.advanceTimersByTime(DAY_MS)
  expect(Cache.getItem('cityList')).toEqual(regions('Johor'))
  vi.advanceTimersByTime(1)
  expect(Cache.has('cityList')).toBe(false)
  expect(storage.getItem('cityList')).toBe('')

  Cache.setItem({ name: 'cityList', value: regions('Kedah'), expires: DAY_MS })
  Cache.set('cityList', regions('Perak'))
  vi.advanceTimersByTime(10 * DAY_MS)
  expect(Cache.get('cityList')).toEqual(regions('Perak'))
})

test('an entry from the future has expired, because the clock was set back', () => {
  Cache.set('cityList', regions('Johor'), DAY_MS)
  vi.setSystemTime(new Date('2026-01-01'))
  expect(Cache.has('cityList')).toBe(false)
})

test('removed keys, an invalid expiry table and invalid records count as missing', () => {
  Cache.set('cityList', regions('Johor'), DAY_MS)
  storage.removeItem('cityList')
  expect(Cache.has('cityList')).toBe(false)

  storage.setItem('_expire_2024_12_17_18_44', 'garbage' as never)
  Cache.set('cityList', regions('Kedah'))
  expect(Cache.get('cityList')).toEqual(regions('Kedah'))

  const country = record({ countryName: text, countryCode: text, phoneCode: text, flagUrl: text })
  for (const broken of ['{"countryName":', 'null', '{"countryName":{}}']) {
    storage.setItem('DEFAULT_COUNTRY', broken)
    expect(readRecord('DEFAULT_COUNTRY', country)).toBeUndefined()
  }
})

test('stored values are copies', () => {
  const city = { cityId: 1, name: 'Kuala Lumpur' }
  storage.setItem('HISTORY_CITY_LIST', [city])
  city.name = 'Penang'
  expect(storage.getItem('HISTORY_CITY_LIST')).toEqual([{ cityId: 1, name: 'Kuala Lumpur' }])
})

test('a position expires after 30 minutes', () => {
  expect(locationCache.isLocationExpired()).toBe(true)
  locationCache.cacheLocation(3.14, 101.69)
  vi.advanceTimersByTime(1_800_000)
  expect(locationCache.isLocationExpired()).toBe(false)
  vi.advanceTimersByTime(1)
  expect(locationCache.isLocationExpired()).toBe(true)
})

test('`clearAll` deletes regional values, but not the calling code; unknown names are ignored', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  Cache.set('countryList', [], DAY_MS)
  storage.setItem('cityList', regions('Johor'))
  storage.setItem('DEFAULT_COUNTRY', '{"phoneCode":"60"}')
  storage.setItem('login_back_url', '/pages/user/index')
  expect(CacheManager.get('cityList')).toBeNull()
  expect(warn).toHaveBeenCalledWith('CacheManager: 未知的 key -> cityList')
  CacheManager.clearAll()
  const keys = ['countryList', 'cityList', 'DEFAULT_COUNTRY', 'login_back_url'] as const
  expect(keys.filter(Cache.has)).toEqual(['DEFAULT_COUNTRY', 'login_back_url'])
})
