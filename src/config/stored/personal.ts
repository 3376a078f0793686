import type { OfUser, StoredKey } from '.'

/** All keys of `OfUser`. If one is missing here, the type check fails. */
const keys = {
  shippingCountry: true,
  USER_CURRENCY: true,
  photoPlace: true,
  HISTORY_CITY_LIST: true,
  supportAgents: true,
  phoneCode: true,
  bindPhoneCode: true,
  referrer: true,
  tour_view_cache: true,
  paypal_pending_order_id: true,
  paypal_pending_order_number: true,
  paypal_pending_amount: true,
  paypal_pending_currency: true,
  paypal_pending_error_msg: true,
  user_latitude: true,
  user_longitude: true,
  comGoodsId: true,
  surveyFromCountry: true,
  surveyLivingCountry: true,
  selectedPhoneCode: true,
  selectedWhatsAppCode: true,
  survey_progress_trader: true,
  survey_start_time: true,
  reservedProduct: true,
  supplierPublishCurrency: true,
  companyCountry: true,
  buyerCert: true,
  buyerCompanyCountry: true,
  buyerCertPhoneCode: true,
  supplierCertPhoneCode: true,
} satisfies Record<keyof OfUser, true>

/** All record stores, which hold large or many records. `true` if the store is deleted when another user signs in. */
const recordStores = {
  conversations: true,
  messages: true,
  processing_scan_tasks: true,
  // what users have entered but not sent, by user id: see `getInputStore`
  forms: false,
  drafts: false,
  unsent: false,
}
export type RecordStoreName = keyof typeof recordStores
export type InputStoreName = 'forms' | 'drafts' | 'unsent'

/**
 * Which stored data `clearUserData` deletes: when the user signs out or deletes their data, and when another user signs
 * in.
 */
export const personal = {
  /**
   * Returns those of the given storage keys that are deleted. `album_…` keys contain the photos of a tour, and are not
   * in `keys`.
   */
  keysOf: (stored: string[]) => stored.filter((key): key is keyof OfUser => key in keys || key.startsWith('album_')),
  /** The names of the record stores that are deleted. */
  records: (Object.keys(recordStores) as RecordStoreName[]).filter(name => recordStores[name]),
}

/** Storage keys of tokens for other services, which are deleted when the user signs out. */
export const tokenKeys = ['ai_travel', 'AI_TRAVEL_AUTH'] satisfies StoredKey[]
