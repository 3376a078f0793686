import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'

/** Why the main backend cannot be reached. */
export interface HealthFailure {
  type: 'ENDPOINT_NOT_FOUND' | 'SERVER_ERROR' | 'PERMISSION_DENIED' | 'INVALID_URL' | 'NETWORK_ERROR'
  message: string
  status?: number
}

/** The app-wide events between screens, with what they carry. */
export interface AppEvents {
  /** A picker's answer: `type` is the purpose that it was opened with. */
  selectedItem: { type?: string; data: CountryChoice | CountryRecord | CurrencyChoice }
  /** `date` as in "2027-01-31". */
  agreementSigned: { type: string; date: string }
  /** The city picker forgot the stored city: Home locates again. */
  repositionCityEvent: undefined
  /** The Home or the Trade tab is shown. */
  pageShow: undefined
  'show-share': undefined
  /** The backend can be reached again: what failed to load may be loaded now. */
  'network-ready': undefined
  'network-lost': HealthFailure
}
