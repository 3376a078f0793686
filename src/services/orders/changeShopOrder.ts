import { orderCancel, orderDel, type ShopOrder } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { isPaymentProcessing } from '@/services/sending/sendMoney'
import { showLoadingWhile, showModal, showToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/errors'

/** The changes that are being sent, by order and `kind`. */
const inProgress = new Map<string, Promise<unknown>>()

/**
 * Sends a change to an order and emits `orderChanged`, so that screens reload it. If the same change is already being
 * sent (from another screen), waits for it: sends this one only if the first has failed, otherwise throws a
 * `RefusedError`.
 */
export async function changeShopOrder(orderNo: string, kind: string, send: () => Promise<unknown>) {
  const key = `${orderNo} ${kind}`
  for (let previousRequest = inProgress.get(key); previousRequest; previousRequest = inProgress.get(key)) {
    const isDone = await previousRequest.then(
      () => true,
      () => false,
    )
    if (isDone) throw new RefusedError(t('sending.already'))
  }
  const sending = send()
  inProgress.set(key, sending)
  try {
    await sending
  } finally {
    inProgress.delete(key)
    emitEvent('orderChanged', orderNo)
  }
}

/** Cancels or deletes an order if the user confirms it. Returns whether they did. */
async function confirmAndRemove(
  order: ShopOrder,
  dialogOptions: ModalOptions,
  send: typeof orderCancel,
  successMessage: string,
) {
  if (!(await showModal({ danger: true, cancelText: t('orderDetails.keepOrder'), ...dialogOptions }))) return false
  await showLoadingWhile(changeShopOrder(order.orderId, 'remove', () => send(order)))
  showToast({ text: successMessage, icon: 'success' })
  return true
}

/** Cancels an unpaid order. Throws if it may have been paid and the server has not heard of it yet. */
export async function cancelShopOrder(order: ShopOrder) {
  if (isPaymentProcessing(order.orderId)) throw new RefusedError(t('payment.processing'))
  return confirmAndRemove(
    order,
    { content: t('orderDetails.confirmCancelOrder'), confirmText: t('orderDetails.cancelOrder') },
    orderCancel,
    t('commons.cancelSuccess'),
  )
}

/** Removes a completed order from the user's lists. */
export const deleteShopOrder = (order: ShopOrder) =>
  confirmAndRemove(
    order,
    { content: t('orderDetails.confirmDeleteOrder'), confirmText: t('orderDetails.deleteOrder') },
    orderDel,
    t('order.deleteSuccess'),
  )
