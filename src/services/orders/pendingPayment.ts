import { storage } from '@/utils/storage/cache'

/** The payment that is under way, kept for the screen that tells its outcome: the payer may come back to an app that was closed. */
const KEYS = {
  orderId: 'paypal_pending_order_id',
  orderNumber: 'paypal_pending_order_number',
  amount: 'paypal_pending_amount',
  currency: 'paypal_pending_currency',
  /** Why it could not be started. */
  error: 'paypal_pending_error_msg',
} as const
type Field = keyof typeof KEYS

/** What is empty leaves what was there. */
export function storePendingPayment(payment: Partial<Record<Field, string | number | null>>) {
  for (const [field, value] of Object.entries(payment)) if (value) storage.setItem(KEYS[field as Field], String(value))
}

/** All of it, told once; nothing where it is of another order than the one that is asked for. */
export function consumePendingPayment(orderId?: string) {
  if (orderId && String(storage.getItem(KEYS.orderId)) !== orderId) return {}
  const payment: Partial<Record<Field, string>> = {}
  for (const [field, key] of Object.entries(KEYS)) {
    const value = storage.getItem(key)
    if (value) payment[field as Field] = String(value)
    storage.removeItem(key)
  }
  return payment
}
