import { getOrderDetail, getOrderList, orderCancel, orderDel, type ShopOrder } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { coverWhile, showModal, showToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { RefusedError } from '@/utils/server/failure'
import { sendOnce } from '@/utils/server/sendOnce'

/** What each order was told last. */
const told = new Map<string, Promise<unknown>>()

/**
 * Sends what changes an order. Where the answer is lost, the order tells whether it was heard; also where its user has
 * left the screen while the same was on its way, and sends it from there again.
 */
export async function tellShop(orderNo: string, send: () => Promise<unknown>, isHeard: (now: ShopOrder) => boolean | undefined) {
  const heard = async () => isHeard((await getOrderDetail(orderNo)).data)
  const before = told.get(orderNo)
  const sending = (async () => {
    await before?.catch(() => {})
    if (before && (await heard())) throw new RefusedError(t('sending.already'))
    await sendOnce(send, heard)
  })()
  told.set(orderNo, sending)
  try {
    await sending
  } finally {
    emitEvent('orderChanged', orderNo)
  }
}

const MOST = 50

/** The shop has no page for it any more, nor a row: one refusal alone may mean that it is busy. */
async function isGone({ id, orderId, paid }: ShopOrder) {
  const hasPage = await getOrderDetail(orderId).then(
    () => true,
    failure => {
      if (!(failure instanceof RefusedError)) throw failure
      return false
    },
  )
  if (hasPage) return false
  const { list } = (await getOrderList({ type: paid ? 4 : 0, page: 1, limit: MOST })).data
  return list.length < MOST && list.every(order => order.id !== id)
}

/** Asks, does it, and says so; false when the user thinks better of it. */
async function remove(order: ShopOrder, question: ModalOptions, send: typeof orderCancel, done: string) {
  if (!(await showModal({ danger: true, cancelText: t('orderDetails.keepOrder'), ...question }))) return false
  try {
    await coverWhile(
      sendOnce(
        () => send(order.id),
        () => isGone(order),
      ),
    )
  } finally {
    emitEvent('orderChanged', order.orderId)
  }
  showToast({ text: done, icon: 'success' })
  return true
}

/** An order that waits for its money. */
export const cancelShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmCancelOrder'), confirmText: t('orderDetails.cancelOrder') }, orderCancel, t('commons.cancelSuccess'))

/** One that is completed: it leaves the user's lists. */
export const deleteShopOrder = (order: ShopOrder) =>
  remove(order, { content: t('orderDetails.confirmDeleteOrder'), confirmText: t('orderDetails.deleteOrder') }, orderDel, t('order.deleteSuccess'))
