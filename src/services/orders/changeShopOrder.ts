import { orderCancel, orderDel, type ShopOrder } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { showLoadingWhile, showModal, showToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/errors'

/** Requests in progress, by order and kind of change. */
const inProgress = new Map<string, Promise<unknown>>()

/**
 * Sends a change to an order and emits `orderChanged`, so that screens reload it. If the same change is already being
 * sent (from another screen), waits for it and sends this one only if the first has failed.
 */
export async function changeShopOrder(orderNo: string, kind: string, send: () => Promise<unknown>) {
  const key = `${orderNo} ${kind}`
  for (let earlier = inProgress.get(key); earlier; earlier = inProgress.get(key)) {
    const isDone = await earlier.then(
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

/** Cancels or deletes an order after confirmation. Returns false if the user does not confirm. */
async function remove(order: ShopOrder, question: ModalOptions, send: typeof orderCancel, done: string) {
  if (!(await showModal({ danger: true, cancelText: t('orderDetails.keepOrder'), ...question }))) return false
  await showLoadingWhile(changeShopOrder(order.orderId, 'remove', () => send(order)))
  showToast({ text: done, icon: 'success' })
  return true
}

/** Cancels an unpaid order. */
export const cancelShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmCancelOrder'), confirmText: t('orderDetails.cancelOrder') }, orderCancel, t('commons.cancelSuccess'))

/** Removes a completed order from the user's lists. */
export const deleteShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmDeleteOrder'), confirmText: t('orderDetails.deleteOrder') }, orderDel, t('order.deleteSuccess'))
