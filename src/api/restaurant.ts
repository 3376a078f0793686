import {
  nonBlankText,
  flag,
  id,
  list,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { uploadWithCountCheck } from './uploadWithCountCheck'

export type { Id }

/** A text in the user's language (`target`) and as it was written (`source`). */
export const translatedTextSchema = withDefault(record({}, { target: text, source: text }), {})

/** Reads an amount, which can be a range such as "50-80". 0 means unknown. */
const amountOrRangeSchema: Schema<string> = value => {
  const amount = nonBlankText(value)
  return Number(amount) === 0 ? undefined : amount
}

/** Reads true and false only. Any other value means unknown. */
const strictBooleanSchema: Schema<boolean> = value => (typeof value === 'boolean' ? value : undefined)

/** Fields that list rows and details have in common. */
const commonFields = {
  distance: amountOrRangeSchema,
  distanceUnit: text,
  /** With one decimal; "0.0" means not rated. */
  rating: text,
  averagePrice: amountOrRangeSchema,
  priceSymbol: text,
  isFavorite: flag,
  isNew: strictBooleanSchema,
}

/** One restaurant in a list. */
const restaurantSummarySchema = record(
  { rid: id, name: withDefault(text, ''), tags: list(text) },
  {
    ...commonFields,
    image: text,
    /** The name in the local language. */
    localName: text,
    address: text,
    /** The restaurant's promotion. `type`: "1" flash sale, "2" bargain, "3" group buy. */
    activityH5: record({}, { type: text }),
  },
)
export type RestaurantSummary = Infer<typeof restaurantSummarySchema>

const restaurantDetailSchema = record(
  {
    rid: id,
    name: translatedTextSchema,
    address: translatedTextSchema,
    tags: list(text),
    sliderImage: list(text),
    phoneNumberList: list(text),
    businessHourList: list(text),
  },
  {
    ...commonFields,
    description: text,
    timeZone: text,
    /** Whether the restaurant is open now; undefined if unknown. */
    businessStatus: strictBooleanSchema,
    latitude: number,
    longitude: number,
    commentCount: number,
    /** Share of good reviews in percent. */
    positiveRate: number,
  },
)
export type RestaurantDetail = Infer<typeof restaurantDetailSchema>

/** A restaurant that the user has added to the app. It is reviewed before others see it. */
const addedRestaurantSchema = record(
  { rid: id, name: withDefault(text, ''), tags: list(text) },
  {
    image: text,
    address: text,
    rating: text,
    averagePrice: amountOrRangeSchema,
    priceSymbol: text,
    /** "PENDING" during review; any other value means approved. */
    status: text,
  },
)
export type ProposedRestaurant = Infer<typeof addedRestaurantSchema>

/** A category with its subcategories. Restaurants are assigned to subcategories. */
export interface RestaurantCategory {
  id: Id
  name: string
  /** URL of a picture. */
  extra?: string
  child?: RestaurantCategory[]
}
const categorySchema: Schema<RestaurantCategory> = record(
  { id, name: text },
  { extra: text, child: value => list(categorySchema)(value) },
)

/** The filter of a restaurant list. A restaurant's page gets it too, to recommend similar restaurants. */
export const restaurantFilterSchema = record(
  {},
  {
    cityId: id,
    cateId: id,
    /** 1 smart, 2 distance, 3 popularity, 4 rating. */
    sortType: number,
    keyword: text,
    page: number,
    limit: number,
    longitude: number,
    latitude: number,
    distance: number,
  },
)
export type RestaurantFilter = Infer<typeof restaurantFilterSchema>

/** The tabs of the restaurant list on the Home tab: new restaurants, or local specialities. */
export type HomeRestaurantType = 'new_shop' | 'local_special'

/** The filter of the restaurant list on the Home tab. */
export interface HomeRestaurantFilter extends Paging {
  cityId: Id
  cateId: Id
  recommendType: HomeRestaurantType
}

/** A restaurant that the user proposes to add to the app. */
export interface NewRestaurant {
  name: string
  restaurantTypes: Id[]
  is24Hours: boolean
  businessHours: { start: string; end: string }[]
  country: { phoneCode: string; flagUrl: string; code: string }
  phoneNumbers: { flagUrl: string; phoneCode: string; phone: string; remark: string }[]
  address: string
  latitude: number | ''
  longitude: number | ''
}

type QueryValues = Record<string, string | number | boolean | undefined>

/** Returns the named fields, with an empty text for missing ones: the server requires all parameters. */
const pickParameters = <K extends string>(fields: { [key in K]?: QueryValues[string] }, ...names: K[]) =>
  Object.fromEntries(names.map(name => [name, fields[name] ?? '']))

export const getRestaurantList = (filter: RestaurantFilter, signal?: AbortSignal) =>
  backend.get(
    'restaurant/list',
    pickParameters(
      filter,
      'cateId',
      'cityId',
      'sortType',
      'keyword',
      'longitude',
      'latitude',
      'distance',
      'page',
      'limit',
    ),
    {
      schema: page(restaurantSummarySchema),
      noAuth: true,
      signal,
    },
  )

/**
 * Returns the recommendations for a restaurant's page. `filter` is that of the list from which the restaurant was
 * opened.
 */
export const getRestaurantRecommend = (filter: RestaurantFilter, signal?: AbortSignal) =>
  backend.get(
    'restaurant/recommends',
    pickParameters(filter, 'cateId', 'cityId', 'keyword', 'longitude', 'latitude', 'distance', 'page', 'limit'),
    {
      schema: page(restaurantSummarySchema),
      signal,
    },
  )

/** Returns new restaurants or local specialities for the Home tab. */
export const getSpecialRecommend = (filter: HomeRestaurantFilter, signal?: AbortSignal) =>
  backend.get('restaurant/special/recommend', pickParameters(filter, 'cityId', 'recommendType', 'page', 'limit'), {
    schema: page(restaurantSummarySchema),
    noAuth: true,
    signal,
  })

export const getRestaurantDetail = (rid: Id, latitude?: number, longitude?: number, signal?: AbortSignal) =>
  backend.get('restaurant/info', pickParameters({ rid, latitude, longitude }, 'rid', 'latitude', 'longitude'), {
    schema: restaurantDetailSchema,
    signal,
  })

/** Returns the restaurant categories of a city, or all categories. */
export const getRestaurantCategory = (cityId?: Id, signal?: AbortSignal) =>
  backend.get('restaurant/category', pickParameters({ cityId }, 'cityId'), {
    schema: list(categorySchema),
    noAuth: true,
    signal,
  })

/** Adds a restaurant to the user's favourites, or removes it. */
export const favorite = (body: { rid: Id; favorite: boolean }) =>
  backend.post('restaurant/favorite', body, {
    onLostResponse: () => async () =>
      (await getRestaurantDetail(body.rid)).data.isFavorite === body.favorite && { code: 200, data: true },
  })

export const getUserRestaurantsFavoriteList = (query: Paging, signal?: AbortSignal) =>
  backend.get('restaurant/favorite/list', query, { schema: page(restaurantSummarySchema), signal })

/** A check-in: the user is at the restaurant, and earns points for it. */
export interface RestaurantCheckinRequest {
  rid: Id
  latitude: number
  longitude: number
  restaurantName?: string
  coordinateType: 'wgs84' | 'gcj02'
}

/** The points that the user has earned by a check-in, and their new total. */
const earnedPointsSchema = withDefault(record({}, { integralReward: number, totalIntegral: number }), {})
/** Checks in at a restaurant and returns the earned points. */
export const restaurantCheckin = (body: RestaurantCheckinRequest) =>
  backend.post('restaurant/checkin', body, {
    schema: earnedPointsSchema,
    retryKey: body.rid,
    onLostResponse: () => async () =>
      (await getRestaurantCheckinStatus(body.rid)).data.isCheckedIn && { code: 200, data: {} },
  })
/** Returns whether the user has checked in at a restaurant today. */
export const getRestaurantCheckinStatus = (rid: Id, signal?: AbortSignal) =>
  backend.get(
    'restaurant/checkin/status',
    { rid },
    { schema: record({}, { isCheckedIn: flag }), isBackground: true, signal },
  )
/** Returns the user's check-ins at restaurants. Not used by the app. @public */
export const getUserRestaurantCheckins = (query: object) => backend.get('restaurant/checkin/list', query)

/** For a lost response: looks for the restaurant among those that the user has added. */
const findAddedRestaurant =
  ({ name, address }: NewRestaurant) =>
  () =>
  async () => {
    const { list } = (await getRestaurantAuditList({ page: 1, limit: 50 })).data
    const proposal = list.find(
      proposal => proposal.name.trim() === name.trim() && proposal.address?.trim() === address.trim(),
    )
    return proposal && { code: 200, data: proposal.rid }
  }

/** Proposes a restaurant, which is reviewed before others see it. Returns its id, with which photos are uploaded. */
export const addRestaurant = (body: NewRestaurant) =>
  backend.post('restaurant/add/v1', body, {
    schema: withDefault(id, null),
    retryKey: [body.name, body.address],
    onLostResponse: findAddedRestaurant(body),
  })

/** Uploads a photo of a restaurant that the user has just added, or one more photo of any restaurant. */
export const uploadRestaurantPhoto = (
  rid: Id,
  type: 'add_restaurant' | 'append_image',
  photo: File,
  options: UploadOptions,
) =>
  uploadWithCountCheck(
    `restaurant ${rid}`,
    async () => (await getRestaurantDetail(rid)).data.sliderImage.length,
    onLostResponse =>
      backend.uploadFile('restaurant/upload/images', photo, { rid, type }, { ...options, onLostResponse }),
  )

/** Returns the restaurants that the user has added, with the state of their review. */
export const getRestaurantAuditList = (query: Paging, signal?: AbortSignal) =>
  backend.get('restaurant/audit/list', query, { schema: page(addedRestaurantSchema), signal })
/** Sends an operation on a restaurant. @public */
export const optRestaurant = (body: object) => backend.post('restaurant/opt', body, { onLostResponse: 'unknown' })

/** Recognises a restaurant on a photo, and returns its details in this language. Not used by the app. @public */
export const recognizeRestaurant = (file: File, language = 'en') =>
  backend.uploadFile(
    'halal/restaurant/identify',
    file,
    { language },
    { noAuth: true, fileField: 'image', onLostResponse: 'readOnly' },
  )
/** Translates the photo of a menu. Not used by the app. @public */
export const translateMenu = (file: File, targetLanguage = 'en') =>
  backend.uploadFile(
    'halal/menu/translate',
    file,
    { targetLanguage },
    { noAuth: true, fileField: 'image', onLostResponse: 'readOnly' },
  )
