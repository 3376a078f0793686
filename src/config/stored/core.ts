import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { UserRecord } from '@/api/user'
import type { Language } from '@/locale/translator'
import type { Position } from '@/platform/position'
import type { PhotoPlace } from '@/utils/form/storedForms'
import type { PromptTexts } from '@/services/rating/reviewPrompt'
import type { PromptRecord } from '@/services/rating/reviewRules'

/** A record stored as JSON text: see `readRecord`. */
export type Json<T> = string & { readonly record?: T }

/** Core data of one user. */
export interface CoreOfUser {
  shippingCountry: Json<CountryChoice>
  USER_CURRENCY: Json<CurrencyChoice>
  /** The form field for the photo that is being taken. */
  photoPlace: PhotoPlace
}

/** Core data of the device, independent of the user. */
export interface CoreOfPhone {
  deviceId: string
  locale: string
  appDirection: 'ltr' | 'rtl'
  /** The language last applied to titles, tab labels and dialog buttons. */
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
  /** Included in event reports; the app only reads it. */
  user_id: string
  /** Used by `Cache` only: the period in which each entry is valid. */
  _expire_2024_12_17_18_44: Record<string, [written: number, lapses: number]>
}

/** Core data that is deleted on sign-out. */
export interface CoreOfSignIn {
  LOGIN_STATUS_TOKEN: string
  UID: number | string
  USER_INFO: UserRecord
}
