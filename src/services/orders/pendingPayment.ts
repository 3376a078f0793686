import { storage } from '@/utils/storage/cache'

/**
 * Storage keys of the payment in progress. The result screen needs it, and the app may be closed while the user pays in
 * the browser.
 */
const STORAGE_KEYS = {
  orderId: 'paypal_pending_order_id',
  orderNumber: 'paypal_pending_order_number',
  amount: 'paypal_pending_amount',
  currency: 'paypal_pending_currency',
  /** Why the payment could not be started. */
  error: 'paypal_pending_error_msg',
} as const
type Field = keyof typeof STORAGE_KEYS

/** Stores the given fields of the payment in progress. Empty ones keep their stored value. */
export function storePendingPayment(payment: Partial<Record<Field, string | number | null>>) {
  for (const [field, value] of Object.entries(payment))
    if (value) storage.setItem(STORAGE_KEYS[field as Field], String(value))
}

/**
 * Returns the stored payment and removes it. If it belongs to an order other than `orderId`, keeps it and returns an
 * empty object.
 */
export function consumePendingPayment(orderId?: string) {
  if (orderId && String(storage.getItem(STORAGE_KEYS.orderId)) !== orderId) return {}
  const payment: Partial<Record<Field, string>> = {}
  for (const [field, key] of Object.entries(STORAGE_KEYS)) {
    const value = storage.getItem(key)
    if (value) payment[field as Field] = String(value)
    storage.removeItem(key)
  }
  return payment
}
