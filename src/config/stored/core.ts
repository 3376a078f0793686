import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { UserRecord } from '@/api/user'
import type { Language } from '@/locale/translator'
import type { Position } from '@/platform/position'
import type { PhotoPlace } from '@/utils/form/storedForms'
import type { PromptTexts } from '@/services/rating/reviewPrompt'
import type { PromptRecord } from '@/services/rating/reviewRules'

/** A record kept as JSON text: see `readRecord`. */
export type Json<T> = string & { readonly record?: T }

/** What the app core keeps of its user. */
export interface CoreOfUser {
  shippingCountry: Json<CountryChoice>
  USER_CURRENCY: Json<CurrencyChoice>
  /** Where the photo belongs that the camera is taking. */
  photoPlace: PhotoPlace
}

/** What the app core keeps, whoever uses the phone. */
export interface CoreOfPhone {
  deviceId: string
  locale: string
  appDirection: 'ltr' | 'rtl'
  /** The locale last given to the platform: titles, tab texts and dialog buttons follow it. */
  platformLocale: Language
  LOCATION: Position & { timestamp: number }
  PLATFORM: string
  countryList: CountryRecord[]
  DEFAULT_COUNTRY: Json<CountryRecord>
  selectedCountry: Json<CountryRecord>
  DEFAULT_CURRENCY: Json<CurrencyChoice>
  SHOW_NATIVE_LANG: boolean
  review_prompt_data: PromptRecord
  review_prompt_ab_config: PromptTexts
  lastVersionCheck: number
  /** Named in event reports; the app only reads it. */
  user_id: string
  /** Written by the Cache for its own use: per key, from when to when an entry counts. */
  _expire_2024_12_17_18_44: Record<string, [written: number, lapses: number]>
}

/** What the app core keeps until the sign-in ends. */
export interface CoreOfSignIn {
  LOGIN_STATUS_TOKEN: string
  UID: number | string
  USER_INFO: UserRecord
}
