import { capturePayPalOrder, getAnyOrder } from '@/api/order'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { sendOnce } from '@/utils/server/sendOnce'
import { storage } from '@/utils/storage/cache'

const isPaid = async (orderId: Id) => (await getAnyOrder(orderId)).data.isPaid

const asked = () => storage.getItem('paypal_asked') || {}

/** The payment of this order whose money was asked for and may have been taken. */
export const getPendingCapture = (orderId: Id) => asked()[String(orderId)]

/**
 * Takes the money that the payer has agreed to at PayPal. Without an answer it may be taken: the same is asked again,
 * and nothing else. A refusal counts only while the order still waits for its money.
 */
export async function capturePayPalPayment(orderId: Id, paypalOrderId: string) {
  storage.setItem('paypal_asked', { ...asked(), [String(orderId)]: paypalOrderId })
  try {
    await sendOnce(
      () => capturePayPalOrder({ internalOrderId: orderId, paypalOrderId }),
      () => isPaid(orderId),
    ).catch(async failure => {
      // it may have been heard the first time
      if (!(failure instanceof RefusedError) || !(await isPaid(orderId))) throw failure
    })
    forget(orderId)
  } catch (failure) {
    if (failure instanceof RefusedError) forget(orderId)
    throw failure
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}

function forget(orderId: Id) {
  const { [String(orderId)]: _, ...rest } = asked()
  storage.setItem('paypal_asked', rest)
}
