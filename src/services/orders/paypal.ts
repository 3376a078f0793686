import { capturePayPalOrder, getAnyOrder } from '@/api/order'
import { emitEvent } from '@/utils/screen/events'
import { isRefusal, wantsSignIn } from '@/utils/server/failure'
import type { Id } from '@/utils/server/read'
import { sendOnce } from '@/utils/server/sendOnce'
import { storage } from '@/utils/storage/cache'

const isPaid = async (orderId: Id) => (await getAnyOrder(orderId)).data.isPaid

/** The payment whose money was asked for last and may have been taken, if it is that of this order. */
export const askedFor = (orderId: Id) => (storage.getItem('paypal_asked_for') === String(orderId) && storage.getItem('paypal_asked_order_id')) || undefined

/**
 * Takes the money that the payer has agreed to at PayPal. Without an answer it may be taken: the same is asked again,
 * and nothing else. A refusal counts only while the order still waits for its money.
 */
export async function takeMoney(orderId: Id, paypalOrderId: string) {
  storage.setItem('paypal_asked_for', String(orderId))
  storage.setItem('paypal_asked_order_id', paypalOrderId)
  try {
    await sendOnce(
      () => capturePayPalOrder({ internalOrderId: orderId, paypalOrderId }),
      () => isPaid(orderId),
    ).catch(async failure => {
      // it may have been heard the first time
      if (!isRefusal(failure) || wantsSignIn(failure) || !(await isPaid(orderId))) throw failure
    })
    forget()
  } catch (failure) {
    if (isRefusal(failure) && !wantsSignIn(failure)) forget()
    throw failure
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}

function forget() {
  storage.removeItem('paypal_asked_for')
  storage.removeItem('paypal_asked_order_id')
}
