import type { AccountOfPhone, AccountOfSignIn, AccountOfUser } from './account'
import type { CoreOfPhone, CoreOfSignIn, CoreOfUser } from './core'
import type { HomeOfPhone, HomeOfUser } from './home'
import type { ChatDataOfPhone, ChatDataOfUser } from './message'
import type { PlannerOfPhone, PlannerOfSignIn } from './planner'
import type { ScannerOfPhone } from './scanner'
import type { SendingOfPhone } from './sending'
import type { ShopOfUser } from './shop'
import type { SurveyOfUser } from './survey'
import type { TradeOfPhone, TradeOfUser } from './trade'
import type { TravelOfPhone, TravelOfUser } from './travel'
import type { UserCentreOfPhone } from './user'

/**
 * Values of one user, which are deleted when the user signs out or deletes their data, and when another user signs in.
 * They stay when the session expires; `signOut` keeps two settings as well. `personal.ts` lists their keys.
 */
export interface OfUser
  extends CoreOfUser, AccountOfUser, HomeOfUser, ChatDataOfUser, TravelOfUser, SurveyOfUser, ShopOfUser, TradeOfUser {}
/** Values that stay when the user signs out. To store such a value per user, add the user id to its key. */
interface OfPhone
  extends
    CoreOfPhone,
    AccountOfPhone,
    HomeOfPhone,
    ChatDataOfPhone,
    UserCentreOfPhone,
    ScannerOfPhone,
    SendingOfPhone,
    TradeOfPhone,
    TravelOfPhone,
    PlannerOfPhone {}
/** Values that are deleted when the user signs out, and also when the session expires. */
interface OfSignIn extends CoreOfSignIn, AccountOfSignIn, PlannerOfSignIn {}

/** All keys of the phone's storage and the types of their values. */
export interface StoredValues extends OfUser, OfPhone, OfSignIn {}
export type StoredKey = keyof StoredValues
export type { Json } from './core'

/** Storage keys that several screens use. */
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

/** How old a stored position or city may be, in milliseconds, before the phone is located again. */
export const CACHE_DURATIONS = {
  LOCATION: 30 * MINUTE,
  AUTO_CITY: 30 * MINUTE,
  USER_SELECTED_CITY: 7 * 24 * 60 * MINUTE,
} as const
