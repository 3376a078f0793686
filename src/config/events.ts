import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { PostMedia, TravelPost } from '@/api/posts'
import type { PickUpStore } from '@/api/store'
import type { PickerCategory } from '@/api/trade'
import type { ShareData } from '@/services/share/shareData'
import type { Id } from '@/utils/server/read'

/** Why the main backend cannot be reached. */
export interface HealthCheckError {
  type: 'ENDPOINT_NOT_FOUND' | 'SERVER_ERROR' | 'PERMISSION_DENIED' | 'INVALID_URL' | 'NETWORK_ERROR'
  message: string
  status?: number
}

/** The purposes for which each picker can be opened (`businessType`). Most are also the key under which the choice is stored. */
export const PICKER_PURPOSES = {
  country: ['shippingCountry', 'companyCountry', 'buyerCert', 'surveyFromCountry', 'surveyLivingCountry'],
  currency: ['currency', 'supplierPublishCurrency'],
  callingCode: ['bindPhoneCode', 'supplierCertPhoneCode', 'buyerCertPhoneCode', 'selectedPhoneCode', 'selectedWhatsAppCode'],
} as const
export type PickerPurpose<P extends keyof typeof PICKER_PURPOSES> = (typeof PICKER_PURPOSES)[P][number]

/** The result of a picker. `type` is the purpose for which it was opened and determines the type of `data`: listeners ignore other purposes. */
type PickerAnswer =
  { type: PickerPurpose<'country'>; data: CountryChoice } | { type: PickerPurpose<'currency'>; data: CurrencyChoice } | { type?: PickerPurpose<'callingCode'>; data: CountryRecord }

/** App-wide events between screens, with their data. */
export interface AppEvents {
  selectedItem: PickerAnswer
  /** The result of the trade category picker; `type` is the purpose for which it was opened. */
  onCateSelected: { type?: 'supplierPublishCategory'; data: PickerCategory }
  /** `date` is formatted as "2027-01-31". */
  agreementSigned: { type: string; date: string }
  /** The city picker has deleted the stored city: Home determines the position again. */
  repositionCityEvent: undefined
  /** The Home or the Trade tab is shown. */
  pageShow: undefined
  /** An address of the user was saved, or may have been. */
  addressSaved: undefined
  /** The store in which the buyer will pick up the order. */
  handClick: { address: PickUpStore }
  /** An order was paid, cancelled or reviewed, or may have been. Contains the order number for shop orders, the id for others. */
  orderChanged: string
  /** Opens the share sheet of the visible screen with this data. */
  'show-share': Partial<ShareData>
  /** A photo of a package was added to the list of scans. */
  packageAdded: undefined
  /** Contains the id of the scan or of its product. */
  scanDeleted: string
  /** The user has applied for certification: its status must be reloaded. */
  certificationSent: undefined
  /** A purchase request was added to the favourites or removed from them: screens that show it update. */
  leadKept: { id: Id; favorite: boolean }
  /** The current state of a travel post: lists that contain it update. */
  'travel-post-updated': Pick<TravelPost, 'id' | 'likeCount' | 'commentCount' | 'isLiked' | 'viewCount'> & { mainMedia?: PostMedia }
  /** A supplier's questionnaire was submitted. */
  survey_result: { userType: 'supplier'; data: object; timestamp: number }
  /** The backend can be reached again: failed requests can be repeated. */
  'network-ready': undefined
  'network-lost': HealthCheckError
}
