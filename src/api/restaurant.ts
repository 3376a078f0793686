import { request, type Page } from '@/utils/server/request'

/** Ids are the server's: handed back as they came, as texts where a route carried them. */
export type Id = number | string

/** A text in the user's language, and as it was written. */
export interface TextPair {
  target?: string
  source?: string
}

/** One restaurant in a list. */
export interface RestaurantSummary {
  rid: Id
  image?: string
  name: string
  /** As written where the restaurant is. */
  localName?: string
  address?: string
  distance?: number | string
  distanceUnit?: string
  /** With one decimal; "0.0" stands for not rated. */
  rating?: string
  averagePrice?: number | string
  priceSymbol?: string
  isFavorite?: boolean
  isNew?: boolean
  tags?: string[]
  /** A promotion: "1" flash sale, "2" bargain, "3" group buy. */
  activityH5?: { type?: string }
}

export interface RestaurantDetail extends Omit<RestaurantSummary, 'image' | 'name' | 'localName' | 'address' | 'activityH5'> {
  name: TextPair
  address: TextPair
  sliderImage?: string[]
  phoneNumberList?: string[]
  description?: string
  businessHourList?: string[]
  timeZone?: string
  /** Open now, closed now, or not known. */
  businessStatus?: boolean
  latitude?: number | string
  longitude?: number | string
  commentCount?: number
  /** Percent. */
  positiveRate?: number
}

/** A category and those beneath it; restaurants are filed under the second level. */
export interface Category {
  id: Id
  name: string
  /** Address of a picture. */
  extra?: string
  child?: Category[]
}

type Coordinate = number | ''

/** The question behind a restaurant list; the detail hands it on to its recommendations. */
export interface RestaurantFilter {
  cityId?: Id
  cateId?: Id
  /** 1 smart, 2 distance, 3 popularity, 4 rating. */
  sortType?: number
  keyword?: string
  page?: number
  limit?: number
  longitude?: Coordinate
  latitude?: Coordinate
  distance?: number | ''
}

export type RecommendType = 'new_shop' | 'local_special'

/** The question behind the strip on Home. */
export interface SpecialFilter {
  cityId: Id
  cateId: Id
  recommendType: RecommendType
  page: number
  limit: number
}

export interface NewRestaurant {
  name: string
  restaurantTypes: Id[]
  is24Hours: boolean
  businessHours: { start: string; end: string }[]
  country: { phoneCode: string; flagUrl: string; code: string }
  phoneNumbers: { flagUrl: string; phoneCode: string; phone: string; remark: string }[]
  address: string
  latitude: Coordinate
  longitude: Coordinate
}

/** A restaurant that the user proposed. */
export interface ProposedRestaurant extends Omit<RestaurantSummary, 'isFavorite'> {
  /** "PENDING" while it is looked at; anything else is approved. */
  status?: string
}

type Fields = Record<string, string | number | boolean | undefined>

/** The server wants every name, also of a value that is not given. */
const named = <K extends string>(fields: { [key in K]?: Fields[string] }, ...names: K[]) =>
  Object.fromEntries(names.map(name => [name, fields[name] ?? '']))

const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const getRestaurantList = (filter: RestaurantFilter, signal?: AbortSignal) =>
  request.get<RestaurantSummary[]>(
    'restaurant/list',
    named(filter, 'cateId', 'cityId', 'sortType', 'keyword', 'longitude', 'latitude', 'distance', 'page', 'limit'),
    open(signal),
  )

export const getRestaurantRecommend = (filter: RestaurantFilter, signal?: AbortSignal) =>
  request.get<RestaurantSummary[]>(
    'restaurant/recommends',
    named(filter, 'cateId', 'cityId', 'keyword', 'longitude', 'latitude', 'distance', 'page', 'limit'),
    { signal },
  )

export const getSpecialRecommend = (filter: SpecialFilter, signal?: AbortSignal) =>
  request.get<RestaurantSummary[]>('restaurant/special/recommend', named(filter, 'cityId', 'recommendType', 'page', 'limit'), open(signal))

export const getRestaurantDetail = (rid: Id, latitude?: Coordinate, longitude?: Coordinate) =>
  request.get<RestaurantDetail>('restaurant/info', named({ rid, latitude, longitude }, 'rid', 'latitude', 'longitude'))

/** Without a city: every category. */
export const getRestaurantCategory = (cityId?: Id) => request.get<Category[]>('restaurant/category', named({ cityId }, 'cityId'), open())

export const favorite = (body: { rid: Id; favorite: boolean }) => request.post('restaurant/favorite', body)

export const getUserRestaurantsFavoriteList = (query: { page: number; limit: number }, signal?: AbortSignal) =>
  request.get<Page<RestaurantSummary>>('restaurant/favorite/list', query, { signal })

export interface Checkin {
  rid: Id
  latitude: number
  longitude: number
  restaurantName?: string
  coordinateType: 'wgs84' | 'gcj02'
}

export const restaurantCheckin = (body: Checkin) => request.post<{ integralReward: number; totalIntegral: number }>('restaurant/checkin', body)
export const getRestaurantCheckinStatus = (rid: Id) => request.get<{ isCheckedIn?: boolean }>('restaurant/checkin/status', { rid }, { quiet: true })
export const getUserRestaurantCheckins = (query: object) => request.get('restaurant/checkin/list', query)

/** Answers with the id that the photos are then sent with. */
export const addRestaurant = (body: NewRestaurant) => request.post<Id>('restaurant/add/v1', body)
export const getRestaurantAuditList = (query: { page: number; limit: number }, signal?: AbortSignal) =>
  request.get<Page<ProposedRestaurant>>('restaurant/audit/list', query, { signal })
export const optRestaurant = (body: object) => request.post('restaurant/opt', body)

export const recognizeRestaurant = (file: File, language = 'en') =>
  request.uploadFile('halal/restaurant/identify', file, { language }, { noAuth: true, fileField: 'image' })
export const translateMenu = (file: File, targetLanguage = 'en') =>
  request.uploadFile('halal/menu/translate', file, { targetLanguage }, { noAuth: true, fileField: 'image' })
