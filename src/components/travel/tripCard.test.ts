import { expect, test } from 'vitest'
import { tripCard, tripDays } from './tripCard'

test('the days of a trip stand in its code', () => {
  expect(['X12D11N', '3D2N5D', 'x7d', '', undefined].map(tripDays)).toEqual([12, 3, 5, 5, 5])
})

test('a card has a title whatever the product lacks', () => {
  expect(tripCard({ productId: 7, imageList: ['/a.jpg'] })).toEqual({ id: 7, cityName: 'Destination', picture: '/a.jpg', title: 'Destination5days itinerary' })
  expect(tripCard({ id: 1, title: '', productName: 'Baku', cityName: 'Baku' })).toMatchObject({ title: 'Baku', picture: undefined })
})
