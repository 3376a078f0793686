import Big from 'big.js'
import type { CreatedBooking, TourBookingRequest, Traveler } from '@/api/tourBooking'
import type { TravelProductDetail } from '@/api/travel'
import { getTourCurrency } from '@/components/travel/tour'
import { t, translator } from '@/locale/translator'
import { removeDomesticZero } from '@/platform/opener'
import type { BookingCheckoutData } from '@/services/travel/bookingCheckout'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import type { FormErrors } from '@/utils/form/validation'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { formatDayFromNow } from '@/utils/text/time'

const createTraveler = (): Traveler => ({ firstName: '', lastName: '', passportId: '' })

/** Returns tomorrow's date, such as "2027-01-31": the first that can be booked. */
export const getTomorrow = () => formatDayFromNow(1)

export const getInitialValues = () => ({
  date: getTomorrow(),
  phone: '',
  adults: [createTraveler(), createTraveler()],
  children: [] as Traveler[],
  notes: '',
  isAgreed: false,
})
export type BookingForm = ReturnType<typeof getInitialValues>

/** Removes the passport numbers, which must not be stored on the phone. */
export function removePassportIds(form: BookingForm): BookingForm {
  const removeIds = (travelers: Traveler[]) => travelers.map(traveler => ({ ...traveler, passportId: '' }))
  return { ...form, adults: removeIds(form.adults), children: removeIds(form.children) }
}

/** Adds empty travelers, or removes travelers from the end, until there are `count`. */
export const resizeTravelers = (travelers: Traveler[], count: number) =>
  Array.from({ length: count }, (_, index) => travelers[index] ?? createTraveler())

/** Converts digits of other scripts and removes characters that cannot be part of a phone number. */
export const sanitizePhoneNumber = (typed: string) =>
  removeDomesticZero(toLatinDigits(typed))
    .replace(/[^\d+\-\s]/g, '')
    .slice(0, 20)

/** Returns an error message that lists the missing fields, or false if there are none. */
const getMissingFieldsError = (...fields: string[]) =>
  fields.length > 0 &&
  t('travelProductDetail.stillMissing', {
    fields: new Intl.ListFormat(translator.locale, { type: 'conjunction' }).format(fields),
  })

const TRAVELER_FIELD_LABELS = {
  firstName: 'travelProductDetail.firstNameLabel',
  lastName: 'travelProductDetail.lastNameLabel',
  passportId: 'travelProductDetail.passportIdLabel',
} as const
const validateTraveler = (traveler: Traveler) =>
  getMissingFieldsError(
    ...Object.entries(TRAVELER_FIELD_LABELS).flatMap(([field, label]) =>
      traveler[field as keyof Traveler].trim() ? [] : [t(label)],
    ),
  )
const validateTravelers = (type: 'adult' | 'child', travelers: Traveler[]) =>
  Object.fromEntries(travelers.map((traveler, index) => [`${type}${index}`, validateTraveler(traveler)]))

/** Returns the validation errors in the order of the fields on the screen. */
export const validateForm = ({ date, phone, adults, children, isAgreed }: BookingForm): FormErrors => ({
  date: !date
    ? getMissingFieldsError(t('travelProductDetail.travelDateLabel'))
    : date < getTomorrow() && t('travelProductDetail.datePassed'),
  phone: !phone.trim() && getMissingFieldsError(t('travelProductDetail.phoneNumberLabel')),
  ...validateTravelers('adult', adults),
  ...validateTravelers('child', children),
  agreement: !isAgreed && t('travelProductDetail.pleaseAgree'),
})

/**
 * Calculates what all adults, all children and the whole group pay. Children pay 60 percent. Amounts are rounded up to
 * the next cent, or to a whole unit in currencies without decimals.
 */
export function calculatePrices(
  { price = 0, currency }: { price?: number; currency?: string },
  adults: number,
  children: number,
) {
  const adultsPrice = Big(price).times(adults)
  const childrenPrice = Big(price).times(children).times('0.6')
  const roundUp = (amount: Big) => amount.round(getCurrencyDecimals(currency) && 2, Big.roundUp).toNumber()
  return {
    adults: roundUp(adultsPrice),
    children: roundUp(childrenPrice),
    total: roundUp(adultsPrice.plus(childrenPrice)),
  }
}

export function toRequest(
  tour: TravelProductDetail,
  { date, phone, adults, children, notes }: BookingForm,
  userId: number,
): TourBookingRequest {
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
    travelerInfo: {
      adults: adults.map(traveler => ({ ...traveler })),
      children: children.map(traveler => ({ ...traveler })),
    },
    currency: getTourCurrency(tour),
    totalAmount: calculatePrices(tour, adults.length, children.length).total,
    paymentMethod: 'paypal',
    remark: notes,
  }
}

/** Converts a created booking for the checkout. `backendBooking` is the server's response to the booking request. */
export const toCheckoutData = (request: TourBookingRequest, backendBooking: CreatedBooking): BookingCheckoutData => ({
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
