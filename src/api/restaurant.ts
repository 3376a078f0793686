import { filled, flag, id, list, number, or, page, record, text, type Id, type Paging, type Read, type Reader } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { uploadWithCountCheck } from './uploadWithCountCheck'

export type { Id }

/** A text in the user's language, and as it was written. */
export const textPair = or(record({}, { target: text, source: text }), {})

/** A figure as people write it ("50-80"); 0 stands for not known. */
const figure: Reader<string> = value => {
  const written = filled(value)
  return Number(written) === 0 ? undefined : written
}

/** Only `true` and `false` say so; any other value leaves it open. */
const said: Reader<boolean> = value => (typeof value === 'boolean' ? value : undefined)

/** What lists and the detail say alike. */
const known = {
  distance: figure,
  distanceUnit: text,
  /** With one decimal; "0.0" stands for not rated. */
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
    /** As written where the restaurant is. */
    localName: text,
    address: text,
    /** A promotion: "1" flash sale, "2" bargain, "3" group buy. */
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
    /** Open now, closed now, or not known. */
    businessStatus: said,
    latitude: number,
    longitude: number,
    commentCount: number,
    /** Percent. */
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
    /** "PENDING" while it is looked at; anything else is approved. */
    status: text,
  },
)
export type ProposedRestaurant = Read<typeof proposed>

/** A category and those beneath it; restaurants are filed under the second level. */
export interface Category {
  id: Id
  name: string
  /** Address of a picture. */
  extra?: string
  child?: Category[]
}
const category: Reader<Category> = record({ id, name: text }, { extra: text, child: value => list(category)(value) })

/** The question behind a restaurant list; the detail hands it on to its recommendations. */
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

/** The question behind the strip on Home. */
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

/** The server wants every name, also of a value that is not given. */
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

/** Without a city: every category. */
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

/** What it earned, and the points that the user has now. */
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

/** Looks for a new restaurant among those that the user has proposed. The server takes each only once. */
const findProposed =
  ({ name, address }: NewRestaurant) =>
  () =>
  async () => {
    const { list } = (await getRestaurantAuditList({ page: 1, limit: 50 })).data
    const found = list.find(one => one.name.trim() === name.trim() && one.address?.trim() === address.trim())
    return found && { code: 200, data: found.rid }
  }

/** Answers with the id that the photos are then sent with. */
export const addRestaurant = (body: NewRestaurant) =>
  backend.post('restaurant/add/v1', body, { read: or(id, null), retryKey: [body.name, body.address], onLostResponse: findProposed(body) })

/** A photo of a restaurant: of a new one, or one more of what is listed. */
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
