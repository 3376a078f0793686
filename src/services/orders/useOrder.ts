import { computed, shallowRef, watch } from 'vue'
import { cancelTourBooking, getOrder, type Order } from '@/api/order'
import { getTourPicture } from '@/api/travel'
import { t } from '@/locale/translator'
import { isPageOfCurrentUser } from '@/store/app'
import { useLoad } from '@/utils/load/load'
import { emitEvent, useEvent } from '@/utils/screen/events'
import { openPage, openPages, replacePages, type OpenPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'
import type { PayType } from './paymentService'
import { RefusedError } from '@/utils/server/errors'

/** Returns the open pages that already show an order, to avoid opening it twice. */
export const findOrderPages = (orderId: Id) => openPages.value.filter(({ path, query }) => path === '/pages/users/ai_order_detail/index' && query.orderId === String(orderId))

const RESULT_PAGE = '/pages/order_pay_status/index'

/** Replaces the checkout with the payment result. Opens the result even if the user has left the checkout, so that they do not pay again. */
export function showPaymentResult(
  checkout: OpenPage,
  outcome: { order_id: Id; order_number?: string; status: 0 | 1 | 2; msg?: string; amount?: number; currency?: string; method?: PayType },
) {
  // prevents further submissions during the closing transition
  checkout.isClosing = true
  // an older result page of the same order is replaced too
  const old = openPages.value.filter(page => page === checkout || (page.path === RESULT_PAGE && page.query.order_id === String(outcome.order_id)))
  if (old.length) replacePages(old, RESULT_PAGE, outcome)
  else if (isPageOfCurrentUser(checkout)) openPage(RESULT_PAGE, outcome)
}

/** Fills missing fields of an order from its previously known data. */
function completed(order: Order, known?: Order): Order {
  if (!known) return order
  const { adults, children } = order.party
  return {
    ...order,
    ...(!order.status && !order.isPaid && { state: known.state, status: known.status }),
    productType: order.productType || known.productType,
    productName: order.productName || known.productName,
    productId: order.productId ?? known.productId,
    pictures: order.pictures.length ? order.pictures : known.pictures,
    party: adults || children ? order.party : known.party,
    departureDate: order.departureDate || known.departureDate,
    amount: order.amount || known.amount,
    currency: order.currency || known.currency,
    createdAt: order.createdAt || known.createdAt,
  }
}

interface OrderOptions {
  /** Used if the order has no currency. */
  currency?: string
  /** Shown until the order has loaded, and used for fields that it lacks. */
  initialData?: Order
}

/** Loads an order, and reloads it whenever the screen is shown again: it may have been paid elsewhere. */
export function useOrder(orderId: Id, { currency, initialData }: OrderOptions = {}) {
  const order = useLoad(
    async signal => {
      if (!orderId) throw new RefusedError(t('orderDetail.orderNotFound'))
      const { data } = await getOrder(orderId, signal)
      const order = completed(data, initialData)
      return { data: { ...order, currency: order.currency || currency?.trim() || 'CNY' } }
    },
    { first: initialData, refetchOnShow: true },
  )
  useEvent('orderChanged', changed => changed === String(orderId) && void order.refetchInBackground())

  /** The tour's picture, for orders without one. */
  const tourPicture = shallowRef<string>()
  watch(
    // other product types use shop ids, not tour ids
    () => order.data?.productType === 'TRAVEL' && !order.data.pictures.length && order.data.productId,
    async productId => {
      if (productId === undefined || productId === false) return
      try {
        tourPicture.value = await getTourPicture(productId)
      } catch (error) {
        console.warn('[Orders] No picture:', error)
      }
    },
    { immediate: true },
  )
  return { order, picture: computed(() => order.data?.pictures[0] ?? tourPicture.value) }
}

/** Cancels an order and emits `orderChanged`, so that screens reload it. */
export async function cancelOrder(orderId: Id, reason: string) {
  try {
    await cancelTourBooking(orderId, reason)
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}
