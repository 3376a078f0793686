import type { OfUser, StoredKey } from '.'

/** Lists all keys of `OfUser`: the type check fails if one is missing. */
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

/** All record stores, for data that is too large for the key-value storage. `true` if the store is deleted when the user changes. */
const recordStores = {
  conversations: true,
  messages: true,
  processing_scan_tasks: true,
  // unsent input, stored by user id: see `getInputStore`
  forms: false,
  drafts: false,
  unsent: false,
}
export type RecordStoreName = keyof typeof recordStores
export type InputStoreName = 'forms' | 'drafts' | 'unsent'

/** The storage keys and record stores that are deleted when another user signs in. */
export const personal = {
  /** Selects the user's keys from all stored keys. Each viewed tour has its own `album_` key. */
  keysOf: (stored: string[]) => stored.filter((key): key is keyof OfUser => key in keys || key.startsWith('album_')),
  records: (Object.keys(recordStores) as RecordStoreName[]).filter(name => recordStores[name]),
}

/** Tokens for other services, deleted on sign-out. */
export const tokens = ['ai_travel', 'AI_TRAVEL_AUTH'] satisfies StoredKey[]
