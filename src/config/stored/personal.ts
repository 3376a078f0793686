import type { OfUser, StoredKey } from '.'

/** Named in full, so that no key of the user's is forgotten. */
const keys = {
  shippingCountry: true,
  USER_CURRENCY: true,
  photoPlace: true,
  HISTORY_CITY_LIST: true,
  supportAgents: true,
  phoneCode: true,
  bindPhoneCode: true,
  saved_trips: true,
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
  sentBuyerCert: true,
  sentSupplierCert: true,
} satisfies Record<keyof OfUser, true>

/** Every store for what is too much for the storage, and whether it goes with its user. */
const recordStores = {
  conversations: true,
  messages: true,
  processing_scan_tasks: true,
  // input that nobody else has, by user: see `inputStore`
  forms: false,
  drafts: false,
  unsent: false,
}
export type RecordStoreName = keyof typeof recordStores
export type InputStoreName = 'forms' | 'drafts' | 'unsent'

/** What goes from the phone when another user signs in: keys of the storage, and whole record stores. */
export const personal = {
  /** Of all that are there: each tour that was looked at has one of its own. */
  keysOf: (stored: string[]) => stored.filter((key): key is keyof OfUser => key in keys || key.startsWith('album_')),
  records: (Object.keys(recordStores) as RecordStoreName[]).filter(name => recordStores[name]),
}

/** What other services know the user by: it goes with the sign-in. */
export const tokens = ['ai_travel', 'AI_TRAVEL_AUTH'] satisfies StoredKey[]
