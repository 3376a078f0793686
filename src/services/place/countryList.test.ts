import { beforeEach, expect, test, vi } from 'vitest'
import { getCountryList, type CountryRecord } from '@/api/country'
import { Cache, locationCache, storage } from '@/utils/storage/cache'
import { clearCountryListCache, loadCountryList } from './countryList'

vi.mock('@/api/country', () => ({ getCountryList: vi.fn() }))
const asked = vi.mocked(getCountryList)
const answer = (data: unknown) => void asked.mockResolvedValue({ code: 200, data: data as CountryRecord[] })
const malaysia = { countryName: 'Malaysia', countryCode: 'MY', phoneCode: '60', flagUrl: '/my.png', continent: 'Asia' }

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  asked.mockReset()
  clearCountryListCache()
  locationCache.clearCachedLocation()
})

test('the list is asked for once a day, near the phone’s position while that is current', async () => {
  answer([malaysia])
  locationCache.cacheLocation(3.14, 101.69)
  expect(await loadCountryList()).toEqual([malaysia])
  expect(await loadCountryList()).toEqual([malaysia])
  expect(asked.mock.calls).toEqual([[101.69, 3.14]])

  vi.advanceTimersByTime(86_400_001)
  await loadCountryList()
  expect(asked.mock.lastCall).toEqual(['', ''])
})

test('an answer that comes after a language switch is not kept', async () => {
  answer([malaysia])
  const late = loadCountryList()
  storage.setItem('locale', 'ar')
  expect(await late).toEqual([malaysia])
  expect(Cache.has('countryList')).toBe(false)
})

test('an empty, garbled or failed answer is not kept', async () => {
  for (const nothing of [[], null, 'maintenance', [null, {}, 7]]) {
    answer(nothing)
    expect(await loadCountryList()).toBeNull()
  }
  asked.mockRejectedValueOnce('Server busy')
  await expect(loadCountryList()).rejects.toBe('Server busy')
  expect(Cache.has('countryList')).toBe(false)

  Cache.set('countryList', 'garbage' as never)
  answer([null, malaysia])
  expect(await loadCountryList()).toEqual([malaysia])
})
