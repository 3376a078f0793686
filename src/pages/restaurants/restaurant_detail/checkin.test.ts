import { expect, test } from 'vitest'
import { getCheckinCoordinates, isNearRestaurant } from './checkin'

const user = { latitude: 34.2, longitude: 108.9 }
const KM = 1 / 111

test('users can check in within one kilometre, and from anywhere if the restaurant has no position', () => {
  expect(isNearRestaurant(user, { latitude: 34.2 + KM * 0.999, longitude: 108.9 })).toBe(true)
  expect(isNearRestaurant(user, { latitude: 34.2, longitude: 108.9 + KM * 1.001 })).toBe(false)
  for (const invalidLatitude of [0, '', 'unknown', undefined])
    expect(isNearRestaurant(user, { latitude: invalidLatitude, longitude: 108.9 })).toBe(true)
})

test.each([
  ['GCJ-02 if the city is in China', user, { countryCode: 'CHN' }, 'gcj02'],
  ['WGS-84 if the city is abroad, even if the position is in China', user, { countryCode: 'MY', cityId: 5 }, 'wgs84'],
  ['GCJ-02 if the city has only the name of its country, and that is China', user, { country_name: '中国' }, 'gcj02'],
  ['GCJ-02 if the city has no country, but the id of a Chinese city', user, { cityId: 1000 }, 'gcj02'],
  ['GCJ-02 if the country of the city is unknown, and the position is in China', user, { cityId: 1001 }, 'gcj02'],
  ['WGS-84 if there is no city, and the position is abroad', { latitude: 41, longitude: 29 }, undefined, 'wgs84'],
])('the coordinates of a check-in are in %s', async (_, position, city, coordinateType) => {
  const coordinates = await getCheckinCoordinates(position, city)
  expect(coordinates.coordinateType).toBe(coordinateType)
  expect(coordinates.latitude === position.latitude).toBe(coordinateType === 'wgs84')
})
