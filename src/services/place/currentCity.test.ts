import { beforeEach, expect, test, vi } from 'vitest'
import { CACHE_DURATIONS } from '@/config/stored'
import { storage } from '@/utils/storage/cache'
import { forgetCity, getUserCurrentCity, keepAutoCity, selectCity } from './currentCity'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01') })
  forgetCity()
})

const cityId = () => getUserCurrentCity()?.cityId

test('a city counts until its time is up; the one that was picked takes the place of the one that was found', () => {
  keepAutoCity({ cityId: 2, userLangCityName: 'Kuala Lumpur' })
  vi.advanceTimersByTime(CACHE_DURATIONS.AUTO_CITY - 1)
  expect(cityId()).toBe(2)
  vi.advanceTimersByTime(1)
  expect(cityId()).toBeUndefined()

  keepAutoCity({ cityId: 2, userLangCityName: 'Kuala Lumpur' })
  selectCity({ cityId: 5, name: 'Xi’an', localName: '西安' })
  expect(getUserCurrentCity()).toMatchObject({ cityId: 5, userLangCityName: 'Xi’an', localCityName: '西安' })
  expect(storage.getItem('AUTO_CITY')).toBe('')
  forgetCity()
  expect(cityId()).toBeUndefined()
})

test('a garbled city, and one from a clock since set back, count as none', () => {
  storage.setItem('AUTO_CITY', 'garbage' as never)
  expect(cityId()).toBeUndefined()
  selectCity({ cityId: 5, name: 'Xi’an' })
  vi.setSystemTime(new Date('2026-01-01'))
  expect(cityId()).toBeUndefined()
})
