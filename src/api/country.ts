import { request } from '@/utils/server/request'

export interface CountryRecord {
  countryName: string
  countryCode: string
  countryLocalName?: string
  /** Digits, without the plus sign. */
  phoneCode: string
  flagUrl: string
}

/** What the country picker stores and hands back. */
export interface CountryChoice {
  countryName: string
  code: string
  flagUrl: string
}

/** What the currency picker stores and hands back. */
export interface CurrencyChoice {
  code: string
  symbol: string
  flagUrl: string
}

export const getCountryList = (longitude: number | '', latitude: number | '') =>
  request.get<CountryRecord[]>('public/country/list', { longitude, latitude }, { noAuth: true })
