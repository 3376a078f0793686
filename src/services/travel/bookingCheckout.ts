import { createdBookingSchema, getBookingOrderId, type Traveler } from '@/api/tourBooking'
import type { Json } from '@/config/stored'
import { openPage } from '@/utils/screen/pageStack'
import { list, number, withDefault, record, text, type Infer } from '@/utils/server/read'
import { parseRecord } from '@/utils/storage/cache'

const travelerSchema = record({
  firstName: withDefault(text, ''),
  lastName: withDefault(text, ''),
  passportId: withDefault(text, ''),
})

const checkoutDataSchema = record(
  {
    productName: withDefault(text, ''),
    totalPrice: number,
    currency: text,
    bookingForm: record({
      /** "2027-01-31" */
      departureDate: text,
      adults: number,
      children: number,
      participants: number,
      travelerInfo: record({ adults: list<Traveler>(travelerSchema), children: list<Traveler>(travelerSchema) }),
    }),
    contact: record({ name: text, phone: text }),
    /** The server's response to the booking request. */
    backendBooking: createdBookingSchema,
  },
  { productId: text, paymentMethod: text },
)

/** A new booking, which the booking form passes to the checkout. Contains passport numbers: never log it. */
export type BookingCheckoutData = { order_type: 'tour_booking' } & Infer<typeof checkoutDataSchema>

/** Opens the checkout for a booking. It shows the booking, passed as JSON, until it has loaded the order by its id. */
export const openBookingCheckout = (booking: BookingCheckoutData) =>
  openPage('/pages/users/order_confirm/index', {
    order_type: booking.order_type,
    orderId: getBookingOrderId(booking.backendBooking),
    currency: booking.currency,
    order_data: JSON.stringify(booking),
  })

/** Parses the booking that `openBookingCheckout` has passed. Returns undefined if it is invalid. */
export const parseBookingCheckoutData = (order_data = '') =>
  parseRecord(order_data as Json<Infer<typeof checkoutDataSchema>>, checkoutDataSchema)
