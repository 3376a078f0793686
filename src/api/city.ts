/** The city that scopes what the restaurant finder shows. */
export interface CurrentCity {
  cityId: number
  userLangCityName: string
  localCityName?: string
  countryCode?: string
  latitude?: number
  longitude?: number
}

/** One city that the server knows. */
export interface CityRecord {
  cityId: number
  /** In the user's language. */
  name: string
  localName?: string
  latitude?: number
  longitude?: number
  countryCode?: string
}
