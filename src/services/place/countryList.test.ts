import { beforeEach, expect, test, vi } from 'vitest'
import { send } from '@/platform/http'
import { Cache, locationCache, storage } from '@/utils/storage/cache'
import { clearCountryListCache, loadCountryList } from './countryList'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
const requests = vi.mocked(send)
const answer = (data: unknown) => void requests.mockResolvedValue({ status: 200, body: { code: 200, data } })
const positions = () => requests.mock.calls.map(([{ url }]) => new URL(url, 'http://x').search)
const malaysia = { countryName: 'Malaysia', countryCode: 'MY', phoneCode: '60', flagUrl: '/my.png', continent: 'Asia' }

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  requests.mockReset()
  clearCountryListCache()
  locationCache.clearCachedLocation()
})

test('the list is asked for once a day, near the phone’s position while that is current', async () => {
  answer([malaysia])
  locationCache.cacheLocation(3.14, 101.69)
  expect(await loadCountryList()).toEqual([malaysia])
  expect(await loadCountryList()).toEqual([malaysia])
  expect(positions()).toEqual(['?longitude=101.69&latitude=3.14'])

  vi.advanceTimersByTime(86_400_001)
  await loadCountryList()
  expect(positions()[1]).toBe('?longitude=&latitude=')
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
  requests.mockResolvedValueOnce({ status: 200, body: { code: 500, message: 'Server busy' } })
  await expect(loadCountryList()).rejects.toThrow('Server busy')
  expect(Cache.has('countryList')).toBe(false)

  Cache.set('countryList', 'garbage' as never)
  answer([null, malaysia, { ...malaysia, countryName: 7, phoneCode: 60, flagUrl: null }])
  const usable = [malaysia, { ...malaysia, countryName: '7', phoneCode: '60', flagUrl: '' }]
  expect(await loadCountryList()).toEqual(usable)
  // as stored by an older version of the app
  Cache.set('countryList', [null, { ...malaysia, countryName: 7 }] as never)
  expect(await loadCountryList()).toEqual([{ ...malaysia, countryName: '7' }])
})
