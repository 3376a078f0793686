/*
 * Lists tours and takes bookings for them. A booking passes through a row of checks, from the user
 * and the state of the tour to the travellers and the price, and each can refuse it. Only then is
 * an unpaid order built and put at the front of `world.orders`.
 */
import type { TourBookingRequest } from '../../src/api/tourBooking'
import { getCurrencyDecimals } from '../../src/utils/text/currencySymbols'
import type { Order } from '../orders'
import { refuse } from '../protocol'
import { MINIMAL_RECORD_IDS } from '../terse'
import { isClosed, isFull, sampleTours, toTourDetail, toTourRow } from '../tours'
import { allowGuests, paginate, type Feature } from '../world'

const DAY = 86_400_000

const travel: Feature = world => {
  // Reads the marks that `POST user/action` stores for the target type TRAVEL_PRODUCT.
  const isFavorite = (uid: number | undefined, id: number) => world.marked.has(`${uid}:TRAVEL_PRODUCT:${id}`)
  const findTour = (id: unknown) =>
    sampleTours.find(tour => tour.id === Number(id)) ?? refuse('This tour is not offered any more')

  return {
    'GET travel/product/list': allowGuests(call => {
      const { productType = 'ALL', current } = call.query
      const rows = sampleTours.filter(({ category }) => productType === 'ALL' || category === productType)
      // This request names its page `current`, while `paginate` is given `page`, so the value is
      // copied over. The answer is the bare list without the page data.
      return paginate(rows, { ...call, query: { ...call.query, page: current ?? '1' } }).list.map(tour =>
        toTourRow(tour, call.language, isFavorite(call.uid, tour.id)),
      )
    }),
    'GET travel/product/detail': ({ query, language, uid }) => {
      const tour = findTour(query.id)
      return toTourDetail(tour, language, isFavorite(uid, tour.id))
    },

    'POST orders/tour-booking': ({ uid, body }) => {
      const booking = body as TourBookingRequest
      const tour = findTour(booking.productId)
      // The refusals below come before anything is stored. The date is tested with a negated
      // comparison, so that an unreadable date, which parses to `NaN`, is refused as well.
      const { adults, children } = booking.travelerInfo
      if (booking.userId !== uid) refuse('You can only book for yourself')
      if (isClosed(tour)) refuse('This tour takes no bookings at the moment')
      if (isFull(tour)) refuse(`This tour is full on ${booking.departureDate}. Please choose another day.`)
      // the traveller's time zone may be a day ahead
      if (!(Date.parse(booking.departureDate) > Date.now() - DAY)) refuse('This day has passed')
      if (
        [...adults, ...children].some(
          ({ firstName, lastName, passportId }) => ![firstName, lastName, passportId].every(text => text?.trim()),
        )
      )
        refuse('Every traveller needs a name and a passport')
      // calculated in integers to avoid rounding errors; rounded up to the next cent, or to the next yen
      const tenThousandths = Math.round(tour.price * 1000) * (adults.length * 10 + children.length * 6)
      // An adult counts 10 tenths of the price and a child 6. At 12.99 for two adults and a child,
      // 12,990 * 26 = 337,740 is rounded up to 337,800, which is 33.78. Without decimals the step
      // is a whole unit: 1,501 for one adult and one child gives 2,401.6 and so 2,402.
      const step = getCurrencyDecimals(tour.currency) ? 100 : 10_000
      if (
        booking.currency !== tour.currency ||
        Math.round(booking.totalAmount * 10_000) !== Math.ceil(tenThousandths / step) * step
      )
        refuse('The price has changed. Please open the tour again.')

      const now = new Date().toISOString()
      // The number follows from the length of the list, so it stays unique only as long as no
      // order is removed. The first order of an empty list gets 70001.
      const orderId = 70_001 + world.orders.length
      const order: Order = {
        orderId,
        orderNumber: `T${now.slice(0, 10).replaceAll('-', '')}${orderId}`,
        uid: uid!,
        orderStatus: 'CREATED',
        paymentStatus: 'UNPAID',
        productType: 'TRAVEL',
        productName: booking.productName,
        productId: tour.id,
        productPayload: {
          departureDate: booking.departureDate,
          adults: adults.length,
          children: children.length,
          participants: booking.participants,
          images: toTourRow(tour, 'en', false).images,
        },
        totalAmount: booking.totalAmount,
        currency: booking.currency,
        paymentMethod: booking.paymentMethod,
        createdAt: now,
        updatedAt: now,
      }
      world.orders.unshift(order)
      // For this one tour the answer holds just the id, although the full order is stored.
      return tour.id === MINIMAL_RECORD_IDS.tour ? { id: orderId } : order
    },
  }
}

export default travel
