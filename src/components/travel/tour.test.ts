import { expect, test } from 'vitest'
import { getDiscountPercent, formatTourLanguages, getTourLength, getTourPictures, getShortTourTitle, getTourTitle } from './tour'

test.each([
  [
    { productCode: 'X12D11N', days: 3 },
    { days: 12, nights: 11 },
  ],
  [{ productCode: '3D2N5D' }, { days: 3, nights: 2 }],
  [
    { productCode: 'x7d', days: 8, nights: 8 },
    { days: 8, nights: 8 },
  ],
  [
    { days: 1, nights: 0 },
    { days: 1, nights: 0 },
  ],
  [{}, { days: 5, nights: 4 }],
])('%j lasts %j', (tour, length) => expect(getTourLength(tour)).toEqual(length))

test('a code of 100,000 digits is read at once, and is no length', () => {
  const started = performance.now()
  expect(getTourLength({ productCode: '7'.repeat(100_000), days: 3 }).days).toBe(3)
  expect(performance.now() - started).toBeLessThan(200)
})

test('a small card has a title and a picture whatever the product lacks', () => {
  expect(getShortTourTitle({})).toBe('Destination5days itinerary')
  expect(getShortTourTitle({ title: '', productName: 'Baku', cityName: 'Shaki' })).toBe('Baku')
  expect(getTourPictures({ images: [], imageList: ['/a.jpg', '/a.jpg'], image: '/b.jpg' })).toEqual(['/a.jpg'])
  expect(getTourPictures({ images: [], image: '/b.jpg' })).toEqual(['/b.jpg'])
})

test.each([
  [80, 100, 20],
  [99.5, 100, 1],
  [100, 100, 0],
  [100, 0, 0],
  [100, undefined, 0],
])('%d instead of %d saves %d percent', (price, originalPrice, percent) => expect(getDiscountPercent({ price, originalPrice })).toBe(percent))

test('a card names four languages at most, and has a title of some kind', () => {
  expect(formatTourLanguages({ languages: ['en', 'ar', 'fr', 'ms', 'zh'] })).toBe('English / العربية / fr / Bahasa Melayu')
  expect([getTourTitle({ cityName: 'Baku', productCode: 'BAK6D' }), getTourTitle({})]).toEqual(['Baku 6 Day Culture Tour', '5 Day Culture Tour'])
})
