import { list, withDefault, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export const countrySchema = record(
  {
    countryName: text,
    countryCode: text,
    /** The calling code: digits without the plus sign. */
    phoneCode: withDefault(text, ''),
    flagUrl: withDefault(text, ''),
  },
  { countryLocalName: text },
)
/** A country of the server's list, with its calling code. */
export type CountryRecord = Infer<typeof countrySchema>

/**
 * The country that the user has chosen in a picker, as it is stored. `code` is the country code, not the calling code.
 */
export const countryChoiceSchema = record({ countryName: text, code: text, flagUrl: withDefault(text, '') })
export type CountryChoice = Infer<typeof countryChoiceSchema>

/** The currency that the user has chosen in the picker, as it is stored. */
export interface CurrencyChoice {
  code: string
  symbol: string
  flagUrl: string
}

/**
 * Returns all countries. The position decides which of them comes first; both coordinates are empty if it is unknown.
 */
export const getCountryList = (longitude: number | '', latitude: number | '') =>
  backend.get('public/country/list', { longitude, latitude }, { schema: list(countrySchema), noAuth: true })
