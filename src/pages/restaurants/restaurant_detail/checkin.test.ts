import { expect, test } from 'vitest'
import { checkinPlace, isNear } from './checkin'

const user = { latitude: 34.2, longitude: 108.9 }
const KM = 1 / 111

test('a kilometre is near, a little more is not; a restaurant without a position takes everyone', () => {
  expect(isNear(user, { latitude: 34.2 + KM * 0.999, longitude: 108.9 })).toBe(true)
  expect(isNear(user, { latitude: 34.2, longitude: 108.9 + KM * 1.001 })).toBe(false)
  for (const nowhere of [0, '', 'unknown', undefined]) expect(isNear(user, { latitude: nowhere, longitude: 108.9 })).toBe(true)
})

test.each([
  ['the city’s country decides', user, { countryCode: 'CHN' }, 'gcj02'],
  ['also against the position', user, { countryCode: 'MY', cityId: 5 }, 'wgs84'],
  ['by its name', user, { country_name: '中国' }, 'gcj02'],
  ['else the city’s number', user, { cityId: 1000 }, 'gcj02'],
  ['else the position', user, { cityId: 1001 }, 'gcj02'],
  ['which is abroad', { latitude: 41, longitude: 29 }, undefined, 'wgs84'],
])('a check-in gives its position as the maps there do: %s', async (_, position, city, type) => {
  const place = await checkinPlace(position, city)
  expect(place.coordinateType).toBe(type)
  expect(place.latitude === position.latitude).toBe(type === 'wgs84')
})
