import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { UserRecord } from '@/api/user'
import type { Language } from '@/locale/translator'
import type { Position } from '@/platform/position'
import type { PhotoPlace } from '@/utils/form/storedForms'
import type { ReviewPromptTexts } from '@/services/rating/reviewPrompt'
import type { ReviewPromptRecord } from '@/services/rating/reviewRules'

/** A record that is stored as JSON text. `readRecord` parses it. */
export type Json<T> = string & { readonly record?: T }

/** Stored data of one user that all features need. */
export interface CoreOfUser {
  shippingCountry: Json<CountryChoice>
  USER_CURRENCY: Json<CurrencyChoice>
  /** The form field for which the user is taking a photo, in case the system closes the app meanwhile. */
  photoPlace: PhotoPlace
}

/** Stored data that all features need and that stays when another user signs in. */
export interface CoreOfPhone {
  deviceId: string
  /** The language that the user has selected; at first, the phone's. */
  locale: string
  appDirection: 'ltr' | 'rtl'
  /** The language in which the app was last shown. Differs from `locale` if the texts could not be loaded. */
  platformLocale: Language
  LOCATION: Position & { timestamp: number }
  /** Neither written nor read, only deleted when the language changes. */
  PLATFORM: string
  countryList: CountryRecord[]
  /**
   * The country whose calling code is the default for phone numbers: the nearest one, which Home stores, or one that
   * the user has selected since.
   */
  DEFAULT_COUNTRY: Json<CountryRecord>
  /** Neither written nor read, only deleted when the language changes. */
  selectedCountry: Json<CountryRecord>
  /** Used if the user has selected no currency. The app never writes it. */
  DEFAULT_CURRENCY: Json<CurrencyChoice>
  /** Whether names, such as those of restaurants, are also shown in the local language. */
  SHOW_NATIVE_LANG: boolean
  review_prompt_data: ReviewPromptRecord
  /** Texts from the server for the dialog that asks for a rating. */
  review_prompt_ab_config: ReviewPromptTexts
  lastVersionCheck: number
  /** Sent with reports of `reviewPrompt`. The app never writes it. */
  user_id: string
  /** Only for `Cache`: when each entry was written, and until when it is valid. */
  _expire_2024_12_17_18_44: Record<string, [written: number, lapses: number]>
}

/** Stored data that all features need and that is deleted when the user signs out. */
export interface CoreOfSignIn {
  LOGIN_STATUS_TOKEN: string
  UID: number | string
  USER_INFO: UserRecord
}
