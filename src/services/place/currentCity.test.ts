import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getCityList } from '@/api/city'
import { CACHE_DURATIONS } from '@/config/stored'
import { translator } from '@/locale/translator'
import { CacheManager, storage } from '@/utils/storage/cache'
import {
  clearCurrentCity,
  getUserCurrentCity,
  isCityFresh,
  storeAutoCity,
  translateCityName,
  selectCity,
} from './currentCity'

vi.mock('@/api/city', async actual => ({ ...(await actual<object>()), getCityList: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  clearCurrentCity()
})
afterEach(() => translator.setLocale('en'))

const getCityName = () => getUserCurrentCity()?.userLangCityName
const KUALA_LUMPUR = { cityId: 2, userLangCityName: 'Kuala Lumpur', countryCode: 'MY' }

test('the current city stays stored until it is replaced, but is fresh only for a while', () => {
  storeAutoCity(KUALA_LUMPUR)
  vi.advanceTimersByTime(CACHE_DURATIONS.AUTO_CITY - 1)
  expect([getCityName(), isCityFresh()]).toEqual(['Kuala Lumpur', true])
  vi.advanceTimersByTime(1)
  expect([getCityName(), isCityFresh()]).toEqual(['Kuala Lumpur', false])

  selectCity({ cityId: 5, name: 'Xi’an', localName: '西安' })
  expect(getUserCurrentCity()).toMatchObject({ cityId: 5, userLangCityName: 'Xi’an', localCityName: '西安' })
  vi.advanceTimersByTime(CACHE_DURATIONS.USER_SELECTED_CITY)
  expect([getCityName(), isCityFresh()]).toEqual(['Xi’an', false])
  storeAutoCity(KUALA_LUMPUR)
  expect([getCityName(), isCityFresh()]).toEqual(['Kuala Lumpur', true])
  clearCurrentCity()
  expect([getCityName(), isCityFresh()]).toEqual([undefined, false])
})

test('an invalid stored city is ignored, and one with a future time is not fresh', () => {
  for (const invalidCity of ['garbage', { userLangCityName: 'Nowhere', timestamp: Date.now() }]) {
    storage.setItem('AUTO_CITY', invalidCity as never)
    expect([getCityName(), isCityFresh()]).toEqual([undefined, false])
  }
  storeAutoCity(KUALA_LUMPUR)
  vi.setSystemTime(new Date('2026-01-01'))
  expect([getCityName(), isCityFresh()]).toEqual(['Kuala Lumpur', false])
})

test('after a language change, only the name of the city is updated', async () => {
  selectCity({ cityId: 5, name: 'Xi’an', countryCode: 'CN' })
  await translateCityName()
  expect(getCityList).not.toHaveBeenCalled()

  await translator.setLocale('ar')
  CacheManager.clearAll()
  vi.mocked(getCityList).mockResolvedValue({
    code: 200,
    data: [
      { cityId: 10, name: 'بكين' },
      { cityId: 5, name: 'شيآن' },
    ],
  })
  await translateCityName()
  expect(getCityList).toHaveBeenCalledWith('CN', 5)
  expect(getUserCurrentCity()).toMatchObject({ cityId: 5, userLangCityName: 'شيآن', countryCode: 'CN' })
  await translateCityName()
  expect(getCityList).toHaveBeenCalledOnce()
})
