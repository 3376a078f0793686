import { getOrderDetail, orderCancel, orderDel, type ShopOrder } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { coverWhile, showModal, showToast, type ModalOptions } from '@/utils/screen/dialogs'
import { isRefusal } from '@/utils/server/failure'

/** Sends what changes an order. Where the answer is lost, the order tells whether it was heard. */
export async function tellShop(orderNo: string, send: () => Promise<unknown>, isHeard: (now: ShopOrder) => boolean | undefined) {
  try {
    await send()
  } catch (failure) {
    if (isRefusal(failure)) throw failure
    const order = await getOrderDetail(orderNo).catch(() => undefined)
    if (!order || !isHeard(order.data)) throw failure
  }
}

/** Asks, does it, and says so; false when the user thinks better of it. */
async function change(question: ModalOptions, send: () => Promise<unknown>, done: string) {
  if (!(await showModal({ danger: true, cancelText: t('orderDetails.keepOrder'), ...question }))) return false
  await coverWhile(send())
  showToast({ text: done, icon: 'success' })
  return true
}

/** An order that waits for its money. */
export const cancelShopOrder = ({ id }: ShopOrder) =>
  change({ content: t('orderDetails.confirmCancelOrder'), confirmText: t('orderDetails.cancelOrder') }, () => orderCancel(id), t('commons.cancelSuccess'))

/** One that is completed: it leaves the user's lists. */
export const deleteShopOrder = ({ id }: ShopOrder) =>
  change({ content: t('orderDetails.confirmDeleteOrder'), confirmText: t('orderDetails.deleteOrder') }, () => orderDel(id), t('order.deleteSuccess'))
