import type { CityRecord, CurrentCity, Region } from '@/api/city'
import type { Language } from '@/locale/translator'

/** `language` is the language of the city's name. */
type KeptCity = CurrentCity & { timestamp: number; language?: Language }

/** Stored data of one user for Home and the restaurant finder. */
export interface HomeOfUser {
  HISTORY_CITY_LIST: CityRecord[]
}

/** Stored data for Home and the restaurant finder that stays when another user signs in. */
export interface HomeOfPhone {
  /** The city that was found by the phone's position. */
  AUTO_CITY: KeptCity
  /** The city that the user has selected. */
  USER_SELECTED_CITY: KeptCity
  /** All provinces with their cities and districts, for the address form. */
  cityList: Region[]
  /** URL of the web page for customer support. The app never reads this entry: it asks the server after each start. */
  chatUrl: string
  /** When the user was last reminded of the survey, by user id. */
  [reminded: `survey_remind_${string}`]: number
}
