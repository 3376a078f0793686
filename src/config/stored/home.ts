import type { CityRecord, CurrentCity, Region } from '@/api/city'
import type { Language } from '@/locale/translator'

/** With the language that its name is in. */
type KeptCity = CurrentCity & { timestamp: number; language?: Language }

/** What Home and the restaurant finder keep of its user. */
export interface HomeOfUser {
  HISTORY_CITY_LIST: CityRecord[]
}

/** What Home and the restaurant finder keep, whoever uses the phone. */
export interface HomeOfPhone {
  /** The city found from the phone's position. */
  AUTO_CITY: KeptCity
  /** The city that the user picked. */
  USER_SELECTED_CITY: KeptCity
  /** The city tree of the address form's region picker. */
  cityList: Region[]
  /** Address of the customer service's web page. */
  chatUrl: string
  /** By user id: when the reminder of the survey was last answered. */
  [reminded: `survey_remind_${string}`]: number
}
