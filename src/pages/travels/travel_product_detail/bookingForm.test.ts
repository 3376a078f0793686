import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { TravelProductDetail } from '@/api/travel'
import { parseBookingCheckoutData } from '@/services/travel/bookingCheckout'
import {
  calculatePrices,
  getInitialValues,
  removePassportIds,
  resizeTravelers,
  sanitizePhoneNumber,
  toCheckoutData,
  toRequest,
  validateForm,
  type BookingForm,
} from './bookingForm'

beforeEach(() => vi.useFakeTimers({ now: new Date('2027-01-31T23:30') }))
afterEach(() => void vi.useRealTimers())

const amina = { firstName: ' Amina ', lastName: 'Rahman', passportId: 'A1' }
const validForm: BookingForm = {
  date: '2027-03-14',
  phone: '+60 12 345',
  adults: [amina],
  children: [amina],
  notes: '',
  isAgreed: true,
}
const tour = { id: 7, title: 'Baku', price: 199, languages: [] } as unknown as TravelProductDetail

test.each<[number, number, number, ReturnType<typeof calculatePrices>, string?]>([
  [2.18, 1, 0, { adults: 2.18, children: 0, total: 2.18 }],
  [99.99, 2, 1, { adults: 199.98, children: 60, total: 259.98 }],
  [199, 2, 1, { adults: 398, children: 119.4, total: 517.4 }],
  [0.07, 7, 0, { adults: 0.49, children: 0, total: 0.49 }],
  [9999, 2, 1, { adults: 19_998, children: 6000, total: 25_998 }, 'JPY'],
  [9.999, 1, 0, { adults: 10, children: 0, total: 10 }, 'KWD'],
])('at a price of %d, %i adults and %i children pay %j', (price, adults, children, expectedPrices, currency = 'USD') =>
  expect(calculatePrices({ price, currency }, adults, children)).toEqual(expectedPrices),
)

test('a phone number is converted to Latin digits and limited to 20 characters', () => {
  expect(sanitizePhoneNumber('(٠٦٠) १२-3 abc')).toBe('060 12-3 ')
  expect(sanitizePhoneNumber('+44 (0)20 7946 0958')).toBe('+44 20 7946 0958')
  expect(sanitizePhoneNumber('1'.repeat(30))).toHaveLength(20)
})

test('validation lists missing fields in the order of the form, and rejects dates before tomorrow', () => {
  const getErrors = (changes: Partial<BookingForm>) =>
    Object.entries(validateForm({ ...validForm, ...changes })).filter(([, text]) => text)
  expect(getErrors({})).toEqual([])
  expect(getErrors({ date: '2027-02-01' })).toEqual([])
  expect(getErrors({ date: '2027-01-31' })).toEqual([['date', 'This day has passed. Please choose a later one.']])
  expect(
    getErrors({
      phone: ' ',
      adults: resizeTravelers([amina], 2),
      children: [{ ...amina, passportId: ' ' }],
      isAgreed: false,
    }),
  ).toEqual([
    ['phone', 'Still missing: Phone Number'],
    ['adult1', 'Still missing: First Name, Last Name, and Passport ID'],
    ['child0', 'Still missing: Passport ID'],
    ['agreement', 'Please read the notes and tick the box'],
  ])
  expect(getInitialValues().date).toBe('2027-02-01')
})

test('passport numbers are removed from adults and children', () => {
  const { adults, children } = removePassportIds(validForm)
  expect([...adults, ...children].map(({ passportId }) => passportId)).toEqual(['', ''])
})

test('the checkout can read the data of a booking', () => {
  const request = toRequest(tour, validForm, 1)
  expect(request).toMatchObject({
    productId: '7',
    contactName: 'Amina Rahman',
    contactPhone: '+6012345',
    currency: 'CNY',
    totalAmount: 318.4,
    participants: 2,
    travelerInfo: { adults: [amina], children: [amina] },
  })
  const checkoutData = toCheckoutData(request, { order_id: 9 })
  expect(parseBookingCheckoutData(JSON.stringify(checkoutData))).toEqual(checkoutData)
  expect(parseBookingCheckoutData('{"order_type":"tour_booking"}')).toBeUndefined()
})
