import { expect, test } from 'vitest'
import { lengthOf, picturesOf, stripTitle } from './tour'

test.each([
  [{ productCode: 'X12D11N', days: 3 }, { days: 12, nights: 11 }],
  [{ productCode: '3D2N5D' }, { days: 3, nights: 2 }],
  [{ productCode: 'x7d', days: 8, nights: 8 }, { days: 8, nights: 8 }],
  [{ days: 1, nights: 0 }, { days: 1, nights: 0 }],
  [{}, { days: 5, nights: 4 }],
])('%j lasts %j', (tour, length) => expect(lengthOf(tour)).toEqual(length))

test('a small card has a title and a picture whatever the product lacks', () => {
  expect(stripTitle({})).toBe('Destination5days itinerary')
  expect(stripTitle({ title: '', productName: 'Baku', cityName: 'Shaki' })).toBe('Baku')
  expect(picturesOf({ images: [], imageList: ['/a.jpg'], image: '/b.jpg' })).toEqual(['/a.jpg'])
  expect(picturesOf({ images: [], image: '/b.jpg' })).toEqual(['/b.jpg'])
})
