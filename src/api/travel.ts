import {
  flag,
  id,
  list,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type PagedResponse,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend, type Envelope } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { toPlainText } from '@/utils/text/plainText'

/**
 * The category of a tour: individual (IND), family (FAM), boutique group (BGT) or large group (LGT). "ALL" means any.
 */
export type TravelCategory = 'ALL' | 'IND' | 'FAM' | 'BGT' | 'LGT'

/** Reads a text without the HTML that it may contain. */
const plainTextSchema: Schema<string> = value => toPlainText(text(value) ?? '') || undefined

const listFields = {
  /** URLs; the first one is shown on the card. */
  images: list(text),
  imageList: list(text),
  tags: list(text),
  /** Codes of the languages in which the tour is guided. */
  languages: list(text),
}
const commonFields = {
  /** Responses contain the tour's id in one of these two fields: see `getTourId`. */
  id,
  productId: id,
  /** The first number before a capital D is the number of days. */
  productCode: text,
  title: plainTextSchema,
  productName: plainTextSchema,
  subtitle: plainTextSchema,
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
  /** "ENABLED" shows the price in lists and on the tour's screen; "DISABLED" replaces booking with a chat. */
  bookingStatus: text,
  favorite: flag,
  /** The user who receives chat messages about the tour. */
  userId: id,
}

/** A tour in a list. */
const travelProductSchema = record(listFields, commonFields)
export type TravelProduct = Infer<typeof travelProductSchema>

const highlightSchema = record({}, { icon: text, title: plainTextSchema, desc: plainTextSchema })
const tourDaySchema = record(
  {
    attractions: list(record({ name: plainTextSchema }, { duration: text })),
    /** For example "breakfast", "lunch" or "dinner". */
    meals: list(record({}, { type: text, restaurant: plainTextSchema, cuisine: plainTextSchema })),
  },
  { title: plainTextSchema, desc: plainTextSchema },
)
export type TourDay = Infer<typeof tourDaySchema>
export type TourMeal = TourDay['meals'][number]

const travelProductDetailSchema = record(
  {
    ...listFields,
    highlights: list(highlightSchema),
    itinerary: list(tourDaySchema),
    cost: withDefault(record({ include: list(plainTextSchema), exclude: list(plainTextSchema) }), {
      include: [],
      exclude: [],
    }),
    notices: list(plainTextSchema),
  },
  commonFields,
)
export type TravelProductDetail = Infer<typeof travelProductDetailSchema>

/** A response that is not a list counts as an error, not as an empty page. */
const travelProductPageSchema: Schema<PagedResponse<TravelProduct>> = value =>
  Array.isArray(value) ? page(travelProductSchema)(value) : undefined

export const getTravelProductList = (
  query: { current: number; size: number; productType: TravelCategory },
  signal?: AbortSignal,
) => backend.get('travel/product/list', query, { schema: travelProductPageSchema, noAuth: true, signal })

/** Returns a tour. If the response's `status` is not "OK", the tour is no longer available. */
export const getTravelProductDetail = (
  productId: Id,
  signal?: AbortSignal,
): Promise<Envelope<TravelProductDetail | null> & { status?: unknown }> =>
  backend.get(
    'travel/product/detail',
    { id: productId },
    { schema: withDefault(travelProductDetailSchema, null), signal },
  )

/**
 * Returns the first picture of a tour, even if the tour is no longer available. Some responses are the tour itself,
 * without `data`.
 */
export async function getTourPicture(productId: Id) {
  const { data, ...envelope } = await getTravelProductDetail(productId)
  const { images = [], image } = data ?? travelProductSchema(envelope) ?? {}
  return images[0] ?? image
}

/** Returns the reviews of a tour. Not used by the app. @public */
export const getTravelProductReviews = (productId: Id, query: object) =>
  backend.get(serverPath`travel/product/${productId}/reviews`, query)
/** Adds a review of a tour. Not used by the app. @public */
export const postTravelProductReview = (productId: Id, review: object) =>
  backend.post(serverPath`travel/product/${productId}/review`, review, { onLostResponse: 'unknown' })
/** Likes a tour. Not used by the app. @public */
export const likeTravelProduct = (productId: Id) =>
  backend.post(serverPath`travel/product/${productId}/like`, undefined, { onLostResponse: 'repeatable' })
/** Removes the like of a tour. Not used by the app. @public */
export const unlikeTravelProduct = (productId: Id) =>
  backend.post(serverPath`travel/product/${productId}/unlike`, undefined, { onLostResponse: 'repeatable' })
/** Adds a tour to the user's favourites. The app uses `action` for this. Not used by the app. @public */
export const favoriteTravelProduct = (productId: Id) =>
  backend.post(serverPath`travel/product/${productId}/favorite`, undefined, { onLostResponse: 'repeatable' })
/** Removes a tour from the user's favourites. The app uses `actionCancel` for this. Not used by the app. @public */
export const unfavoriteTravelProduct = (productId: Id) =>
  backend.post(serverPath`travel/product/${productId}/unfavorite`, undefined, { onLostResponse: 'repeatable' })
/** Reports that the user has shared a tour. Not used by the app. @public */
export const shareTravelProduct = (productId: Id, share: object) =>
  backend.post(serverPath`travel/product/${productId}/share`, share, { noAuth: true, onLostResponse: 'repeatable' })
