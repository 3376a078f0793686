import { id, record, text, withDefault, type Id, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'
import { getMyOrders } from './order'

export interface Traveler {
  firstName: string
  lastName: string
  passportId: string
}

export interface TourBookingRequest {
  productType: 'TRAVEL'
  productId: string
  productName: string
  userId: number
  /** For example "2027-01-31". */
  departureDate: string
  participants: number
  contactName: string
  contactPhone: string
  travelerInfo: { adults: Traveler[]; children: Traveler[] }
  currency: string
  totalAmount: number
  paymentMethod: 'paypal'
  remark: string
}

/** The response to a booking. Its id is in one of three fields: see `getBookingOrderId`. */
export const createdBookingSchema = withDefault(record({}, { orderId: id, id, order_id: id, orderNumber: text }), {})
export type CreatedBooking = Infer<typeof createdBookingSchema>

/** Returns the order's id, which servers send in one of three fields. */
export const getBookingOrderId = ({ orderId, id, order_id }: CreatedBooking) => orderId ?? id ?? order_id

/** Books a tour. The booking is not paid yet. */
export const createTourBooking = (booking: TourBookingRequest) =>
  backend.post('orders/tour-booking', booking, {
    // a response without an order id counts as lost
    schema(value: unknown) {
      const created = createdBookingSchema(value) ?? {}
      return getBookingOrderId(created) === undefined ? undefined : created
    },
    onLostResponse: findNewRow(
      async () => (await getMyOrders({ productType: 'TRAVEL' })).data.map(order => ({ ...order, id: order.orderId })),
      ({ productId, departureDate, amount }) =>
        String(productId ?? booking.productId) === booking.productId &&
        (departureDate ?? booking.departureDate) === booking.departureDate &&
        (amount ?? booking.totalAmount) === booking.totalAmount,
      ({ orderId }) => ({ code: 200, data: { orderId } }),
    ),
  })
/** Returns the booking of a tour. Not used by the app. @public */
export const getTourBooking = (booking: Id) => backend.get(serverPath`orders/tour-booking/${booking}`)
/** Returns a user's bookings of tours. Not used by the app. @public */
export const getUserTourBookings = (uid: Id) => backend.get(serverPath`orders/tour-booking/user/${uid}`)
