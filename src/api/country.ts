import { list, or, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export const country = record(
  {
    countryName: text,
    countryCode: text,
    /** Digits without the plus sign. */
    phoneCode: or(text, ''),
    flagUrl: or(text, ''),
  },
  { countryLocalName: text },
)
export type CountryRecord = Read<typeof country>

/** The stored selection of the country picker. */
export const countryChoice = record({ countryName: text, code: text, flagUrl: or(text, '') })
export type CountryChoice = Read<typeof countryChoice>

/** The stored selection of the currency picker. */
export interface CurrencyChoice {
  code: string
  symbol: string
  flagUrl: string
}

export const getCountryList = (longitude: number | '', latitude: number | '') => backend.get('public/country/list', { longitude, latitude }, { read: list(country), noAuth: true })
