import { filled, flag, id, list, number, or, page, record, text, type Id, type Paging, type Read, type Reader } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { uploadWithCountCheck } from './uploadWithCountCheck'

export type { Id }

/** A text in the user's language and in its original language. */
export const textPair = or(record({}, { target: text, source: text }), {})

/** A number or range such as "50-80"; 0 means unknown. */
const figure: Reader<string> = value => {
  const written = filled(value)
  return Number(written) === 0 ? undefined : written
}

/** Any value other than true or false means unknown. */
const said: Reader<boolean> = value => (typeof value === 'boolean' ? value : undefined)

/** Fields that list rows and details have in common. */
const known = {
  distance: figure,
  distanceUnit: text,
  /** With one decimal; "0.0" means not rated. */
  rating: text,
  averagePrice: figure,
  priceSymbol: text,
  isFavorite: flag,
  isNew: said,
}

/** One restaurant in a list. */
const summary = record(
  { rid: id, name: or(text, ''), tags: list(text) },
  {
    ...known,
    image: text,
    /** The name in the local language. */
    localName: text,
    address: text,
    /** The promotion: "1" flash sale, "2" bargain, "3" group purchase. */
    activityH5: record({}, { type: text }),
  },
)
export type RestaurantSummary = Read<typeof summary>

const detail = record(
  { rid: id, name: textPair, address: textPair, tags: list(text), sliderImage: list(text), phoneNumberList: list(text), businessHourList: list(text) },
  {
    ...known,
    description: text,
    timeZone: text,
    /** Whether it is open now; undefined if unknown. */
    businessStatus: said,
    latitude: number,
    longitude: number,
    commentCount: number,
    /** In percent. */
    positiveRate: number,
  },
)
export type RestaurantDetail = Read<typeof detail>

/** A restaurant that the user proposed. */
const proposed = record(
  { rid: id, name: or(text, ''), tags: list(text) },
  {
    image: text,
    address: text,
    rating: text,
    averagePrice: figure,
    priceSymbol: text,
    /** "PENDING" during review; any other value means approved. */
    status: text,
  },
)
export type ProposedRestaurant = Read<typeof proposed>

/** A category with its subcategories. Restaurants are assigned to subcategories. */
export interface Category {
  id: Id
  name: string
  /** URL of a picture. */
  extra?: string
  child?: Category[]
}
const category: Reader<Category> = record({ id, name: text }, { extra: text, child: value => list(category)(value) })

/** The filter of a restaurant list. The details pass it on to load recommendations. */
export const restaurantFilter = record(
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
export type RestaurantFilter = Read<typeof restaurantFilter>

export type RecommendType = 'new_shop' | 'local_special'

/** The filter of the restaurants on the Home tab. */
export interface SpecialFilter extends Paging {
  cityId: Id
  cateId: Id
  recommendType: RecommendType
}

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

type Fields = Record<string, string | number | boolean | undefined>

/** The server requires all parameters, including empty ones. */
const named = <K extends string>(fields: { [key in K]?: Fields[string] }, ...names: K[]) => Object.fromEntries(names.map(name => [name, fields[name] ?? '']))

export const getRestaurantList = (filter: RestaurantFilter, signal?: AbortSignal) =>
  backend.get('restaurant/list', named(filter, 'cateId', 'cityId', 'sortType', 'keyword', 'longitude', 'latitude', 'distance', 'page', 'limit'), {
    read: page(summary),
    noAuth: true,
    signal,
  })

export const getRestaurantRecommend = (filter: RestaurantFilter, signal?: AbortSignal) =>
  backend.get('restaurant/recommends', named(filter, 'cateId', 'cityId', 'keyword', 'longitude', 'latitude', 'distance', 'page', 'limit'), {
    read: page(summary),
    signal,
  })

export const getSpecialRecommend = (filter: SpecialFilter, signal?: AbortSignal) =>
  backend.get('restaurant/special/recommend', named(filter, 'cityId', 'recommendType', 'page', 'limit'), { read: page(summary), noAuth: true, signal })

export const getRestaurantDetail = (rid: Id, latitude?: number, longitude?: number, signal?: AbortSignal) =>
  backend.get('restaurant/info', named({ rid, latitude, longitude }, 'rid', 'latitude', 'longitude'), { read: detail, signal })

/** Returns all categories if no city is given. */
export const getRestaurantCategory = (cityId?: Id, signal?: AbortSignal) =>
  backend.get('restaurant/category', named({ cityId }, 'cityId'), { read: list(category), noAuth: true, signal })

export const favorite = (body: { rid: Id; favorite: boolean }) =>
  backend.post('restaurant/favorite', body, {
    onLostResponse: () => async () => (await getRestaurantDetail(body.rid)).data.isFavorite === body.favorite && { code: 200, data: true },
  })

export const getUserRestaurantsFavoriteList = (query: Paging, signal?: AbortSignal) => backend.get('restaurant/favorite/list', query, { read: page(summary), signal })

export interface Checkin {
  rid: Id
  latitude: number
  longitude: number
  restaurantName?: string
  coordinateType: 'wgs84' | 'gcj02'
}

/** Points earned by the action, and the user's new total. */
const earned = or(record({}, { integralReward: number, totalIntegral: number }), {})
export const restaurantCheckin = (body: Checkin) =>
  backend.post('restaurant/checkin', body, {
    read: earned,
    retryKey: body.rid,
    onLostResponse: () => async () => (await getRestaurantCheckinStatus(body.rid)).data.isCheckedIn && { code: 200, data: {} },
  })
export const getRestaurantCheckinStatus = (rid: Id, signal?: AbortSignal) =>
  backend.get('restaurant/checkin/status', { rid }, { read: record({}, { isCheckedIn: flag }), isBackground: true, signal })
/** @public */
export const getUserRestaurantCheckins = (query: object) => backend.get('restaurant/checkin/list', query)

/** Looks for a new restaurant in the user's proposals. The server rejects duplicates. */
const findProposed =
  ({ name, address }: NewRestaurant) =>
  () =>
  async () => {
    const { list } = (await getRestaurantAuditList({ page: 1, limit: 50 })).data
    const found = list.find(one => one.name.trim() === name.trim() && one.address?.trim() === address.trim())
    return found && { code: 200, data: found.rid }
  }

/** Returns the id for uploading the photos. */
export const addRestaurant = (body: NewRestaurant) =>
  backend.post('restaurant/add/v1', body, { read: or(id, null), retryKey: [body.name, body.address], onLostResponse: findProposed(body) })

/** Uploads a photo of a proposed restaurant, or an additional photo of a listed one. */
export const uploadRestaurantPhoto = (rid: Id, type: 'add_restaurant' | 'append_image', photo: File, options: UploadOptions) =>
  uploadWithCountCheck(
    `restaurant ${rid}`,
    async () => (await getRestaurantDetail(rid)).data.sliderImage.length,
    onLostResponse => backend.uploadFile('restaurant/upload/images', photo, { rid, type }, { ...options, onLostResponse }),
  )

export const getRestaurantAuditList = (query: Paging, signal?: AbortSignal) => backend.get('restaurant/audit/list', query, { read: page(proposed), signal })
/** @public */
export const optRestaurant = (body: object) => backend.post('restaurant/opt', body, { onLostResponse: 'unknown' })

/** @public */
export const recognizeRestaurant = (file: File, language = 'en') =>
  backend.uploadFile('halal/restaurant/identify', file, { language }, { noAuth: true, fileField: 'image', onLostResponse: 'readOnly' })
/** @public */
export const translateMenu = (file: File, targetLanguage = 'en') =>
  backend.uploadFile('halal/menu/translate', file, { targetLanguage }, { noAuth: true, fileField: 'image', onLostResponse: 'readOnly' })
