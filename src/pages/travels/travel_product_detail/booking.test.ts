import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TravelProductDetail } from '@/api/travel'
import { parseBookingCheckoutData } from '@/services/travel/bookingCheckout'
import { amountsOf, faultsOf, freshBooking, handoverOf, phoneIn, requestOf, resized, type Booking } from './booking'

beforeEach(() => vi.useFakeTimers({ now: new Date('2027-01-31T23:30') }))
afterEach(() => void vi.useRealTimers())

const amina = { firstName: ' Amina ', lastName: 'Rahman', passportId: 'A1' }
const filledIn: Booking = { date: '2027-03-14', phone: '+60 12 345', adults: [amina], children: [amina], notes: '', isAgreed: true }
const tour = { id: 7, title: 'Baku', price: 199, languages: [] } as unknown as TravelProductDetail

test.each<[number, number, number, ReturnType<typeof amountsOf>, string?]>([
  [2.18, 1, 0, { adults: 2.18, children: 0, total: 2.18 }],
  [99.99, 2, 1, { adults: 199.98, children: 60, total: 259.98 }],
  [199, 2, 1, { adults: 398, children: 119.4, total: 517.4 }],
  [0.07, 7, 0, { adults: 0.49, children: 0, total: 0.49 }],
  [9999, 2, 1, { adults: 19_998, children: 6000, total: 25_998 }, 'JPY'],
  [9.999, 1, 0, { adults: 10, children: 0, total: 10 }, 'KWD'],
])('at %d, %i adults and %i children pay %j', (price, adults, children, amounts, currency = 'USD') => expect(amountsOf({ price, currency }, adults, children)).toEqual(amounts))

test('a phone number is kept in the digits that all keyboards share', () => {
  expect(phoneIn('(٠٦٠) १२-3 abc')).toBe('060 12-3 ')
  expect(phoneIn('1'.repeat(30))).toHaveLength(20)
})

test('what is missing is named in the order of the form, and a day that has passed is refused', () => {
  const faults = (changed: Partial<Booking>) => Object.entries(faultsOf({ ...filledIn, ...changed })).filter(([, text]) => text)
  expect(faults({})).toEqual([])
  expect(faults({ date: '2027-02-01' })).toEqual([])
  expect(faults({ date: '2027-01-31' })).toEqual([['date', 'This day has passed. Please choose a later one.']])
  expect(faults({ phone: ' ', adults: resized([amina], 2), children: [{ ...amina, passportId: ' ' }], isAgreed: false })).toEqual([
    ['phone', 'Still missing: Phone Number'],
    ['adult1', 'Still missing: First Name, Last Name, and Passport ID'],
    ['child0', 'Still missing: Passport ID'],
    ['agreement', 'Please read the notes and tick the box'],
  ])
  expect(freshBooking().date).toBe('2027-02-01')
})

test('a booking reaches the checkout as it was sent', () => {
  const request = requestOf(tour, filledIn, 1)
  expect(request).toMatchObject({
    productId: '7',
    contactName: 'Amina Rahman',
    contactPhone: '+6012345',
    currency: 'CNY',
    totalAmount: 318.4,
    participants: 2,
    travelerInfo: { adults: [amina], children: [amina] },
  })
  const handover = handoverOf(request, { order_id: 9 })
  expect(parseBookingCheckoutData(JSON.stringify(handover))).toEqual(handover)
  expect(parseBookingCheckoutData('{"order_type":"tour_booking"}')).toBeUndefined()
})
