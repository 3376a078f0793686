import Big from 'big.js'
import type { CreatedBooking, TourBookingRequest, Traveler, TravelProductDetail } from '@/api/travel'
import { getTourCurrency } from '@/components/travel/tour'
import { t, translator } from '@/locale/translator'
import type { BookingCheckoutData } from '@/services/travel/bookingCheckout'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import type { FormErrors } from '@/utils/form/validation'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { formatDayFromNow } from '@/utils/text/time'

const createTraveler = (): Traveler => ({ firstName: '', lastName: '', passportId: '' })

/** Returns the first bookable date, such as "2027-01-31". */
export const tomorrow = () => formatDayFromNow(1)

export const freshBooking = () => ({
  date: tomorrow(),
  phone: '',
  adults: [createTraveler(), createTraveler()],
  children: [] as Traveler[],
  notes: '',
  isAgreed: false,
})
export type Booking = ReturnType<typeof freshBooking>

/** Removes the passport numbers, which must not be stored on the device. */
export function withoutPassports(booking: Booking): Booking {
  const hide = (travelers: Traveler[]) => travelers.map(traveler => ({ ...traveler, passportId: '' }))
  return { ...booking, adults: hide(booking.adults), children: hide(booking.children) }
}

/** Keeps the travelers already entered; removes from the end. */
export const resized = (travelers: Traveler[], count: number) => Array.from({ length: count }, (_, index) => travelers[index] ?? createTraveler())

/** Converts digits of other scripts and removes characters that cannot be part of a phone number. */
export const phoneIn = (typed: string) =>
  toLatinDigits(typed)
    .replace(/[^\d+\-\s]/g, '')
    .slice(0, 20)

const formatMissing = (...fields: string[]) =>
  fields.length > 0 && t('travelProductDetail.stillMissing', { fields: new Intl.ListFormat(translator.locale, { type: 'conjunction' }).format(fields) })

const FIELDS = {
  firstName: 'travelProductDetail.firstNameLabel',
  lastName: 'travelProductDetail.lastNameLabel',
  passportId: 'travelProductDetail.passportIdLabel',
} as const
const getMissingFields = (traveler: Traveler) => formatMissing(...Object.entries(FIELDS).flatMap(([field, label]) => (traveler[field as keyof Traveler].trim() ? [] : [t(label)])))
const getTravelerErrors = (kind: 'adult' | 'child', travelers: Traveler[]) =>
  Object.fromEntries(travelers.map((traveler, index) => [`${kind}${index}`, getMissingFields(traveler)]))

/** Returns the validation errors in the order of the form. */
export const faultsOf = ({ date, phone, adults, children, isAgreed }: Booking): FormErrors => ({
  date: !date ? formatMissing(t('travelProductDetail.travelDateLabel')) : date < tomorrow() && t('travelProductDetail.datePassed'),
  phone: !phone.trim() && formatMissing(t('travelProductDetail.phoneNumberLabel')),
  ...getTravelerErrors('adult', adults),
  ...getTravelerErrors('child', children),
  agreement: !isAgreed && t('travelProductDetail.pleaseAgree'),
})

/** Children pay 60 percent. Amounts are rounded up to the next cent, or to a whole unit in currencies without decimals. */
export function amountsOf({ price = 0, currency }: { price?: number; currency?: string }, adults: number, children: number) {
  const adultsAmount = Big(price).times(adults)
  const childrenAmount = Big(price).times(children).times('0.6')
  const roundUp = (amount: Big) => amount.round(getCurrencyDecimals(currency) && 2, Big.roundUp).toNumber()
  return { adults: roundUp(adultsAmount), children: roundUp(childrenAmount), total: roundUp(adultsAmount.plus(childrenAmount)) }
}

export function requestOf(tour: TravelProductDetail, { date, phone, adults, children, notes }: Booking, userId: number): TourBookingRequest {
  const [{ firstName, lastName } = createTraveler()] = adults
  return {
    productType: 'TRAVEL',
    productId: String(tour.id ?? ''),
    productName: tour.title ?? '',
    userId,
    departureDate: date,
    participants: adults.length + children.length,
    contactName:
      [firstName, lastName]
        .map(name => name.trim())
        .filter(Boolean)
        .join(' ') || 'Guest',
    contactPhone: phone.replace(/\s/g, ''),
    travelerInfo: { adults: adults.map(traveler => ({ ...traveler })), children: children.map(traveler => ({ ...traveler })) },
    currency: getTourCurrency(tour),
    totalAmount: amountsOf(tour, adults.length, children.length).total,
    paymentMethod: 'paypal',
    remark: notes,
  }
}

export const handoverOf = (request: TourBookingRequest, backendBooking: CreatedBooking): BookingCheckoutData => ({
  order_type: 'tour_booking',
  productId: request.productId,
  productName: request.productName,
  totalPrice: request.totalAmount,
  currency: request.currency,
  paymentMethod: request.paymentMethod,
  bookingForm: {
    departureDate: request.departureDate,
    adults: request.travelerInfo.adults.length,
    children: request.travelerInfo.children.length,
    participants: request.participants,
    travelerInfo: request.travelerInfo,
  },
  contact: { name: request.contactName, phone: request.contactPhone },
  backendBooking,
})
