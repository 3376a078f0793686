import { beforeEach, expect, test, vi } from 'vitest'
import { send } from '@/platform/http'
import { Cache, locationCache, storage } from '@/utils/storage/cache'
import { clearCountryListCache, loadCountriesNearestFirst, loadCountryList } from './countryList'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
const requests = vi.mocked(send)
const mockResponse = (data: unknown) => void requests.mockResolvedValue({ status: 200, body: { code: 200, data } })
const getSentQueries = () => requests.mock.calls.map(([{ url }]) => new URL(url, 'http://x').search)
const malaysia = { countryName: 'Malaysia', countryCode: 'MY', phoneCode: '60', flagUrl: '/my.png', continent: 'Asia' }

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  requests.mockReset()
  clearCountryListCache()
  locationCache.clearCachedLocation()
})

test('the country list is cached for a day, and requested with the position only if that is recent', async () => {
  mockResponse([malaysia])
  locationCache.cacheLocation(3.14, 101.69)
  expect(await loadCountryList()).toEqual([malaysia])
  expect(await loadCountryList()).toEqual([malaysia])
  expect(getSentQueries()).toEqual(['?longitude=101.69&latitude=3.14'])

  // the list is deleted when the language changes
  vi.advanceTimersByTime(40 * 60_000)
  clearCountryListCache()
  await loadCountryList()
  vi.advanceTimersByTime(86_400_001)
  await loadCountryList()
  expect(getSentQueries().slice(1)).toEqual(['?longitude=101.69&latitude=3.14', '?longitude=&latitude='])
})

test('forms get the countries also if the user does not answer whether the phone may be located', async () => {
  mockResponse([malaysia])
  const countries = loadCountriesNearestFirst()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await countries).toEqual([malaysia])
})

test('a response that arrives after a language change is not cached', async () => {
  mockResponse([malaysia])
  const pendingList = loadCountryList()
  storage.setItem('locale', 'ar')
  expect(await pendingList).toEqual([malaysia])
  expect(Cache.has('countryList')).toBe(false)
})

test('empty, invalid and failed responses are not cached, and invalid cached rows are ignored', async () => {
  for (const data of [[], null, 'maintenance', [null, {}, 7]]) {
    mockResponse(data)
    expect(await loadCountryList()).toBeNull()
  }
  requests.mockResolvedValueOnce({ status: 200, body: { code: 500, message: 'Server busy' } })
  await expect(loadCountryList()).rejects.toThrow('Server busy')
  expect(Cache.has('countryList')).toBe(false)

  Cache.set('countryList', 'garbage' as never)
  mockResponse([null, malaysia, { ...malaysia, countryName: 7, phoneCode: 60, flagUrl: null }])
  const validCountries = [malaysia, { ...malaysia, countryName: '7', phoneCode: '60', flagUrl: '' }]
  expect(await loadCountryList()).toEqual(validCountries)
  Cache.set('countryList', [null, { ...malaysia, countryName: 7 }] as never)
  expect(await loadCountryList()).toEqual([{ ...malaysia, countryName: '7' }])
})
