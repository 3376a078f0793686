import type { StoredByAccount } from './account'
import type { StoredByCore } from './core'
import type { StoredByHome } from './home'
import type { StoredByMessages } from './message'
import type { StoredByPlanner } from './planner'
import type { StoredByScanner } from './scanner'
import type { StoredBySending } from './sending'
import type { StoredByShop } from './shop'
import type { StoredBySurvey } from './survey'
import type { StoredByTrade } from './trade'
import type { StoredByTravel } from './travel'
import type { StoredByUser } from './user'

/** Every key of the phone's storage, with the type of its value. */
export interface StoredValues extends StoredByCore, StoredByAccount, StoredByHome, StoredByMessages, StoredByUser, StoredByScanner, StoredBySending, StoredByTravel, StoredByPlanner, StoredBySurvey, StoredByShop, StoredByTrade {}
export type StoredKey = keyof StoredValues
export type { Json } from './core'

/** The keys that several screens share; screens use the constant, never the key's text. */
export const CacheKeys = {
  LOCATION: 'LOCATION',
  AUTO_CITY: 'AUTO_CITY',
  USER_SELECTED_CITY: 'USER_SELECTED_CITY',
  HISTORY_CITY_LIST: 'HISTORY_CITY_LIST',
  DEFAULT_COUNTRY: 'DEFAULT_COUNTRY',
  USER_CURRENCY: 'USER_CURRENCY',
  DEFAULT_CURRENCY: 'DEFAULT_CURRENCY',
  SHIPPING_COUNTRY: 'shippingCountry',
  SHOW_NATIVE_LANG: 'SHOW_NATIVE_LANG',
  UID: 'UID',
  USER_INFO: 'USER_INFO',
  BACK_URL: 'login_back_url',
  PLATFORM: 'PLATFORM',
  PLATFORM_LOCALE: 'platformLocale',
} as const satisfies Record<string, StoredKey>

const MINUTE = 60_000

/** For how long a position and a city count as current. */
export const CACHE_DURATIONS = {
  LOCATION: 30 * MINUTE,
  AUTO_CITY: 30 * MINUTE,
  USER_SELECTED_CITY: 7 * 24 * 60 * MINUTE,
} as const
