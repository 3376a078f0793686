import type { StoredKey } from '.'

const survey = ['surveyFromCountry', 'surveyLivingCountry', 'selectedPhoneCode', 'selectedWhatsAppCode', 'survey_progress_trader'] as const
const certification = ['buyerCert', 'buyerCompanyCountry', 'buyerCertPhoneCode', 'supplierCertPhoneCode', 'sentBuyerCert', 'sentSupplierCert'] as const
const trade = ['reservedProduct', 'supplierPublishCurrency', 'companyCountry', ...certification] as const
const shop = ['user_latitude', 'user_longitude', 'comGoodsId'] as const
const payment = ['paypal_pending_order_id', 'paypal_pending_order_number', 'paypal_pending_amount', 'paypal_pending_currency', 'paypal_pending_error_msg', 'paypal_asked_order_id', 'paypal_asked_for'] as const

/** What goes from the phone when another user signs in: keys of the storage, and whole record stores by their name. */
export const personal = {
  keys: ['shippingCountry', 'USER_CURRENCY', 'HISTORY_CITY_LIST', 'supportAgents', 'phoneCode', 'bindPhoneCode', 'tour_view_cache', 'photoPlace', 'saved_trips', ...payment, ...shop, ...survey, ...trade],
  records: ['conversations', 'messages', 'processing_scan_tasks', 'forms', 'drafts'],
} satisfies { keys: StoredKey[]; records: string[] }

/** What other services know the user by: it goes with the sign-in. */
export const tokens = ['ai_travel', 'AI_TRAVEL_AUTH'] satisfies StoredKey[]
