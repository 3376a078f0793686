import { createdBooking, type Traveler } from '@/api/travel'
import type { Json } from '@/config/stored'
import { openPage } from '@/utils/screen/pageStack'
import { list, number, or, record, text, type Read } from '@/utils/server/read'
import { parseRecord } from '@/utils/storage/cache'

const traveler = record({ firstName: or(text, ''), lastName: or(text, ''), passportId: or(text, '') })

const handover = record(
  {
    productName: or(text, ''),
    totalPrice: number,
    currency: text,
    bookingForm: record({
      /** "2027-01-31" */
      departureDate: text,
      adults: number,
      children: number,
      participants: number,
      travelerInfo: record({ adults: list<Traveler>(traveler), children: list<Traveler>(traveler) }),
    }),
    contact: record({ name: text, phone: text }),
    /** The server's response to the booking request. */
    backendBooking: createdBooking,
  },
  { productId: text, paymentMethod: text },
)

/** A created booking, passed from the form to the checkout. Contains passport numbers: never log it. */
export type BookingCheckoutData = { order_type: 'tour_booking' } & Read<typeof handover>

export const getBookingOrderId = ({ orderId, id, order_id }: BookingCheckoutData['backendBooking']) => orderId ?? id ?? order_id

/** Opens the checkout for a booking, which reads `order_data` with `parseBookingCheckoutData`. If the data is missing, it loads the order by its id. */
export const openBookingCheckout = (booking: BookingCheckoutData) =>
  openPage('/pages/users/order_confirm/index', {
    order_type: booking.order_type,
    orderId: getBookingOrderId(booking.backendBooking),
    currency: booking.currency,
    order_data: JSON.stringify(booking),
  })

/** Parses the `order_data` parameter. Returns undefined if it is not a valid booking. */
export const parseBookingCheckoutData = (order_data = '') => parseRecord(order_data as Json<Read<typeof handover>>, handover)
