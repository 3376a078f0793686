import { expect, test } from 'vitest'
import { translator } from '@/locale/translator'
import {
  getDiscountPercent,
  formatTourLanguages,
  formatTourLength,
  getTourLength,
  getTourPictures,
  getHomeTourTitle,
  getTourTitle,
} from './tour'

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
])('the length of the tour %j is %j', (tour, length) => expect(getTourLength(tour)).toEqual(length))

test('the length is abbreviated, but written out in Arabic', async () => {
  const formatLengths = () => [7, 12].map(days => formatTourLength({ days }))
  expect(formatLengths()).toEqual(['7D6N', '12D11N'])
  await translator.setLocale('ar')
  expect(formatLengths()).toEqual(['7 أيام 6 ليالٍ', '12 يوم 11 ليلة'])
  await translator.setLocale('en')
})

test('a product code of 100,000 digits is parsed quickly, and is not taken for a length', () => {
  const started = performance.now()
  expect(getTourLength({ productCode: '7'.repeat(100_000), days: 3 }).days).toBe(3)
  expect(performance.now() - started).toBeLessThan(200)
})

test('title and pictures have fallbacks for missing fields', () => {
  expect(getHomeTourTitle({})).toBe('Destination5days itinerary')
  expect(getHomeTourTitle({ title: '', productName: 'Baku', cityName: 'Shaki' })).toBe('Baku')
  expect(getTourPictures({ images: [], imageList: ['/a.jpg', '/a.jpg'], image: '/b.jpg' })).toEqual(['/a.jpg'])
  expect(getTourPictures({ images: [], image: '/b.jpg' })).toEqual(['/b.jpg'])
})

test.each([
  [80, 100, 20],
  [99.5, 100, 1],
  [100, 100, 0],
  [100, 0, 0],
  [100, undefined, 0],
])('the price %d instead of %d is a discount of %d percent', (price, originalPrice, percent) =>
  expect(getDiscountPercent({ price, originalPrice })).toBe(percent),
)

test('at most four languages are shown, and a missing title is generated', () => {
  expect(formatTourLanguages({ languages: ['en', 'ar', 'fr', 'ms', 'zh'] })).toBe(
    'English / العربية / fr / Bahasa Melayu',
  )
  expect([getTourTitle({ cityName: 'Baku', productCode: 'BAK6D' }), getTourTitle({})]).toEqual([
    'Baku 6 Day Culture Tour',
    '5 Day Culture Tour',
  ])
})
