import { orderCancel, orderDel, type ShopOrder } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { showLoadingWhile, showModal, showToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/errors'

/** Changes that are being sent, by order and kind. */
const inProgress = new Map<string, Promise<unknown>>()

/**
 * Sends a change of an order, and lets the screens that show it load it anew. Users may leave the screen while the same
 * change is being sent, and send it from there again: the second one waits, and goes out only if the first has failed.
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

/** Asks, does it, and says so; false when the user thinks better of it. */
async function remove(order: ShopOrder, question: ModalOptions, send: typeof orderCancel, done: string) {
  if (!(await showModal({ danger: true, cancelText: t('orderDetails.keepOrder'), ...question }))) return false
  await showLoadingWhile(changeShopOrder(order.orderId, 'remove', () => send(order)))
  showToast({ text: done, icon: 'success' })
  return true
}

/** An order that waits for its money. */
export const cancelShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmCancelOrder'), confirmText: t('orderDetails.cancelOrder') }, orderCancel, t('commons.cancelSuccess'))

/** One that is completed: it leaves the user's lists. */
export const deleteShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmDeleteOrder'), confirmText: t('orderDetails.deleteOrder') }, orderDel, t('order.deleteSuccess'))
