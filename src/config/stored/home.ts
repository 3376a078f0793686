import type { CityRecord, CurrentCity, Region } from '@/api/city'
import type { Language } from '@/locale/translator'

/** `language` is the language of the city's name. */
type KeptCity = CurrentCity & { timestamp: number; language?: Language }

/** Data of one user for Home and the restaurant finder. */
export interface HomeOfUser {
  HISTORY_CITY_LIST: CityRecord[]
}

/** Data of the device for Home and the restaurant finder, independent of the user. */
export interface HomeOfPhone {
  /** The city determined from the phone's position. */
  AUTO_CITY: KeptCity
  /** The city that the user picked. */
  USER_SELECTED_CITY: KeptCity
  /** The city tree of the address form's region picker. */
  cityList: Region[]
  /** URL of the customer service website. */
  chatUrl: string
  /** When the user last responded to the survey reminder, by user id. */
  [reminded: `survey_remind_${string}`]: number
}
