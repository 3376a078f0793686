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

/** What each picker can be opened for (`businessType`). Most purposes are also the key under which the choice is stored. */
export const PICKER_PURPOSES = {
  country: ['shippingCountry', 'companyCountry', 'buyerCert', 'surveyFromCountry', 'surveyLivingCountry'],
  currency: ['currency', 'supplierPublishCurrency'],
  callingCode: ['bindPhoneCode', 'supplierCertPhoneCode', 'buyerCertPhoneCode', 'selectedPhoneCode', 'selectedWhatsAppCode'],
} as const
export type PickerPurpose<P extends keyof typeof PICKER_PURPOSES> = (typeof PICKER_PURPOSES)[P][number]

/** What a picker answers. `type` is the purpose that it was opened for, and tells what `data` is: whoever listens acts only on their own purpose. */
type PickerAnswer =
  { type: PickerPurpose<'country'>; data: CountryChoice } | { type: PickerPurpose<'currency'>; data: CurrencyChoice } | { type?: PickerPurpose<'callingCode'>; data: CountryRecord }

/** The app-wide events between screens, with what they carry. */
export interface AppEvents {
  selectedItem: PickerAnswer
  /** What the picker of trade categories answers; `type` is the purpose that it was opened with. */
  onCateSelected: { type?: 'supplierPublishCategory'; data: PickerCategory }
  /** `date` as in "2027-01-31". */
  agreementSigned: { type: string; date: string }
  /** The city picker forgot the stored city: Home locates again. */
  repositionCityEvent: undefined
  /** The Home or the Trade tab is shown. */
  pageShow: undefined
  /** An address of the user's was written, or may have been. */
  addressSaved: undefined
  /** The store in which the buyer will pick up the order. */
  handClick: { address: PickUpStore }
  /** An order of the shop, by its number, or another one by its id: it was paid, cancelled, reviewed, or may have been. */
  orderChanged: string
  /** What is to be shared; the sheet of the screen on view opens. */
  'show-share': Partial<ShareData>
  /** A photographed package waits in the list of scans. */
  packageAdded: undefined
  /** By the id of the scan or of its product. */
  scanDeleted: string
  /** The user has asked to be certified: how that stands is asked anew. */
  certificationSent: undefined
  /** A purchase request was kept, or is no longer: whatever shows it follows. */
  leadKept: { id: Id; favorite: boolean }
  /** A travel post as its screen shows it by now: lists that hold it follow. */
  'travel-post-updated': Pick<TravelPost, 'id' | 'likeCount' | 'commentCount' | 'isLiked' | 'viewCount'> & { mainMedia?: PostMedia }
  /** A supplier's questionnaire was sent. */
  survey_result: { userType: 'supplier'; data: object; timestamp: number }
  /** The backend can be reached again: what failed to load may be loaded now. */
  'network-ready': undefined
  'network-lost': HealthCheckError
}
