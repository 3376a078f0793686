import { flag, id, list, number, or, page, record, text, type Id, type Page, type Read, type Reader } from '@/utils/server/read'
import { backend, type Envelope } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { toPlainText } from '@/utils/text/plainText'

export type TravelCategory = 'ALL' | 'IND' | 'FAM' | 'BGT' | 'LGT'

/** Some texts of a tour contain HTML. */
const prose: Reader<string> = value => toPlainText(text(value) ?? '') || undefined

const lists = {
  /** URLs; the first one is shown on the card. */
  images: list(text),
  imageList: list(text),
  tags: list(text),
  /** Codes of the guide's languages. */
  languages: list(text),
}
const known = {
  id,
  productId: id,
  /** The first number before a capital D is the number of days. */
  productCode: text,
  title: prose,
  productName: prose,
  subtitle: prose,
  cityName: text,
  days: number,
  nights: number,
  /** Price per adult. */
  price: number,
  /** Price before the discount. */
  originalPrice: number,
  currency: text,
  productType: text,
  image: text,
  /** "ENABLED" shows the price; "DISABLED" disables booking. */
  bookingStatus: text,
  favorite: flag,
  /** Recipient for chat messages. */
  userId: id,
}

/** A travel product in a list. */
const product = record(lists, known)
export type TravelProduct = Read<typeof product>

const highlight = record({}, { icon: text, title: prose, desc: prose })
const day = record(
  {
    attractions: list(record({ name: prose }, { duration: text })),
    /** For example "breakfast", "lunch" or "dinner". */
    meals: list(record({}, { type: text, restaurant: prose, cuisine: prose })),
  },
  { title: prose, desc: prose },
)
export type TourDay = Read<typeof day>
export type TourMeal = TourDay['meals'][number]

const detail = record(
  {
    ...lists,
    highlights: list(highlight),
    itinerary: list(day),
    cost: or(record({ include: list(prose), exclude: list(prose) }), { include: [], exclude: [] }),
    notices: list(prose),
  },
  known,
)
export type TravelProductDetail = Read<typeof detail>

/** A response without a list is an error, not an empty list. */
const products: Reader<Page<TravelProduct>> = value => (Array.isArray(value) ? page(product)(value) : undefined)

export const getTravelProductList = (query: { current: number; size: number; productType: TravelCategory }, signal?: AbortSignal) =>
  backend.get('travel/product/list', query, { read: products, noAuth: true, signal })

/** The product is only available if `buildStatusReport` is "OK". */
export const getTravelProductDetail = (productId: Id, signal?: AbortSignal): Promise<Envelope<TravelProductDetail | null> & { status?: unknown }> =>
  backend.get('travel/product/detail', { id: productId }, { read: or(detail, null), signal })

/** Returns the first picture of a product, even if it is no longer available. Some responses have no `data` and contain the product itself. */
export async function getTourPicture(productId: Id) {
  const { data, ...reply } = await getTravelProductDetail(productId)
  const { images = [], image } = data ?? product(reply) ?? {}
  return images[0] ?? image
}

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

/** A created booking. The order service uses one of three names for its id. */
export const createdBooking = or(record({}, { orderId: id, id, order_id: id, orderNumber: text }), {})
export type CreatedBooking = Read<typeof createdBooking>

export const createTourBooking = (booking: TourBookingRequest) => backend.post('orders/tour-booking', booking, { read: createdBooking, onLostResponse: 'tracked' })
/** @public */
export const getTourBooking = (booking: Id) => backend.get(serverPath`orders/tour-booking/${booking}`)
/** @public */
export const getUserTourBookings = (uid: Id) => backend.get(serverPath`orders/tour-booking/user/${uid}`)

/** @public */
export const getTravelProductReviews = (productId: Id, query: object) => backend.get(serverPath`travel/product/${productId}/reviews`, query)
/** @public */
export const postTravelProductReview = (productId: Id, review: object) => backend.post(serverPath`travel/product/${productId}/review`, review, { onLostResponse: 'unknown' })
/** @public */
export const likeTravelProduct = (productId: Id) => backend.post(serverPath`travel/product/${productId}/like`, undefined, { onLostResponse: 'repeatable' })
/** @public */
export const unlikeTravelProduct = (productId: Id) => backend.post(serverPath`travel/product/${productId}/unlike`, undefined, { onLostResponse: 'repeatable' })
/** @public */
export const favoriteTravelProduct = (productId: Id) => backend.post(serverPath`travel/product/${productId}/favorite`, undefined, { onLostResponse: 'repeatable' })
/** @public */
export const unfavoriteTravelProduct = (productId: Id) => backend.post(serverPath`travel/product/${productId}/unfavorite`, undefined, { onLostResponse: 'repeatable' })
/** @public */
export const shareTravelProduct = (productId: Id, share: object) =>
  backend.post(serverPath`travel/product/${productId}/share`, share, { noAuth: true, onLostResponse: 'repeatable' })
