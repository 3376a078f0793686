import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { PostMedia, TravelPost } from '@/api/posts'
import type { PickUpStore } from '@/api/store'
import type { PickerCategory } from '@/api/trade'
import type { UserItemAction } from '@/api/user'
import type { ShareData } from '@/services/share/shareData'

/** Why the main backend cannot be reached. */
export interface HealthCheckError {
  type: 'ENDPOINT_NOT_FOUND' | 'SERVER_ERROR' | 'PERMISSION_DENIED' | 'INVALID_URL' | 'NETWORK_ERROR'
  message: string
  status?: number
}

/**
 * What each picker can be opened for, passed to it as `businessType`. Most are also the key under which the choice is
 * stored.
 */
export const PICKER_PURPOSES = {
  country: ['shippingCountry', 'companyCountry', 'buyerCert', 'surveyFromCountry', 'surveyLivingCountry'],
  currency: ['currency', 'supplierPublishCurrency'],
  callingCode: [
    'bindPhoneCode',
    'supplierCertPhoneCode',
    'buyerCertPhoneCode',
    'selectedPhoneCode',
    'selectedWhatsAppCode',
  ],
} as const
/** What a picker of this kind can be opened for. */
export type PickerPurpose<P extends keyof typeof PICKER_PURPOSES> = (typeof PICKER_PURPOSES)[P][number]

/**
 * What the user has chosen in a picker. `type` is what the picker was opened for, so that only the screen that opened
 * it uses the data. Undefined if a form with `useCallingCode` has opened it.
 */
type PickerResult =
  | { type: PickerPurpose<'country'>; data: CountryChoice }
  | { type: PickerPurpose<'currency'>; data: CurrencyChoice }
  | { type?: PickerPurpose<'callingCode'>; data: CountryRecord }

/** The events with which screens inform each other, and their data. Some have no listener in the app yet. */
export interface AppEvents {
  selectedItem: PickerResult
  /** The user has chosen a category for a product. `type` is what the picker was opened for. */
  onCateSelected: { type?: 'supplierPublishCategory'; data: PickerCategory }
  /** The user has signed a legal document. `date` is formatted as "2027-01-31". */
  agreementSigned: { type: string; date: string }
  /**
   * The user no longer wants the selected city: `useCity` forgets it, and then finds the city at the phone's position.
   */
  repositionCityEvent: undefined
  /** The Home tab or a screen with `TradePage` has become visible. */
  pageShow: undefined
  /** The buyer has chosen the store where they pick up the order. */
  handClick: { address: PickUpStore }
  /**
   * The user has changed an order, for example paid, cancelled or reviewed it. Also emitted if the outcome is unknown.
   * The data is the order number for shop orders, and the order id for tours and services.
   */
  orderChanged: string
  /** Opens the share menu of the visible screen, to share this data. */
  'show-share': Partial<ShareData>
  /** The user has taken or chosen a photo of a package, which is not uploaded yet. */
  packageAdded: undefined
  /** A scan was deleted. The data is the id of its product or of its analysis. */
  scanDeleted: string
  /** The user has applied for certification, so its status may have changed. Also emitted if the outcome is unknown. */
  certificationSent: undefined
  /** The user has added an item to their favourites or follows it, or no longer does. */
  itemMarked: UserItemAction & { isMarked: boolean }
  /** A travel post was liked or commented on, or its screen was closed. The data is what lists show of it. */
  'travel-post-updated': Pick<TravelPost, 'id' | 'likeCount' | 'commentCount' | 'isLiked' | 'viewCount'> & {
    mainMedia?: PostMedia
  }
  /**
   * A request that changes something on the server has ended. Data that was requested between these times
   * (`performance.now()`) may be out of date: during the request or, if it has failed, also before. The server may have
   * carried it out nevertheless, or may have refused it because something else had changed.
   */
  changeEnded: { since: number; until: number }
  /** A supplier has sent their questionnaire. */
  survey_result: { userType: 'supplier'; data: object; timestamp: number }
  /** The main backend can probably be reached again. Screens repeat failed requests. */
  'network-ready': undefined
  /** The main backend cannot be reached. */
  'network-lost': HealthCheckError
}
