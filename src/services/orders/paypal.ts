import { capturePayPalOrder, getAnyOrder } from '@/api/order'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { sendOnce } from '@/utils/server/sendOnce'
import { storage } from '@/utils/storage/cache'

const isPaid = async (orderId: Id) => (await getAnyOrder(orderId)).data.isPaid

const getPendingCaptures = () => storage.getItem('paypal_asked') || {}

/**
 * "Capturing" collects a payment that the user has approved. If it is unknown whether this has succeeded for an order,
 * returns PayPal's id of the payment.
 */
export const getPendingCapture = (orderId: Id) => getPendingCaptures()[String(orderId)]

/** The running captures by order. The server may refuse a second one, although the payment succeeds. */
const runningCaptures = new Map<string, Promise<void>>()

/** Whether a payment that the user has approved at PayPal is on its way for this order. */
export const isCapturing = (orderId: Id) => runningCaptures.has(String(orderId))

/**
 * Captures a payment that the user has approved at PayPal. While an order's payment is being captured, further calls
 * wait for the same result. If the response is lost, PayPal's id stays stored, so that the same payment can be captured
 * again instead of starting a second one.
 */
export function capturePayPalPayment(orderId: Id, paypalOrderId: string) {
  const key = String(orderId)
  const capture =
    runningCaptures.get(key) ?? captureOnce(orderId, paypalOrderId).finally(() => runningCaptures.delete(key))
  runningCaptures.set(key, capture)
  return capture
}

async function captureOnce(orderId: Id, paypalOrderId: string) {
  storage.setItem('paypal_asked', { ...getPendingCaptures(), [String(orderId)]: paypalOrderId })
  try {
    await sendOnce(
      () => capturePayPalOrder({ internalOrderId: orderId, paypalOrderId }),
      () => isPaid(orderId),
    ).catch(async error => {
      // the server also refuses if an earlier request has already captured the payment
      if (!(error instanceof RefusedError) || !(await isPaid(orderId))) throw error
    })
    removePendingCapture(orderId)
    // the result page says so too, but may fail to load the order
    showToast({ text: t('payment.success'), icon: 'success' })
  } catch (error) {
    if (error instanceof RefusedError) removePendingCapture(orderId)
    throw error
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}

function removePendingCapture(orderId: Id) {
  const { [String(orderId)]: _, ...rest } = getPendingCaptures()
  storage.setItem('paypal_asked', rest)
}
