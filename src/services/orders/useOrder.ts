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
import { isCapturing } from './paypal'
import { RefusedError } from '@/utils/server/errors'

/** Returns the open detail pages of this order, so that it is not opened twice. */
export const findOrderPages = (orderId: Id) =>
  openPages.value.filter(
    ({ path, query }) =>
      (path === '/pages/users/ai_order_detail/index' && query.orderId === String(orderId)) ||
      (path === '/pages/order_details/index' && query.order_id === String(orderId)),
  )

const RESULT_PAGE = '/pages/order_pay_status/index'

/**
 * Replaces the checkout with the result of the payment. If the user has already left the checkout, opens the result on
 * top, as they might pay again otherwise.
 */
export function showPaymentResult(
  checkout: OpenPage,
  /** `status`: 0 not paid, 1 paid or still to be confirmed by the server, 2 cancelled by the user. */
  outcome: {
    order_id: Id
    order_number?: string
    status: 0 | 1 | 2
    msg?: string
    amount?: number
    currency?: string
    method?: PayType
  },
) {
  // prevents a second submission while the page's closing transition runs
  checkout.isClosing = true
  // an older result page of the same order is replaced too
  const replacedPages = openPages.value.filter(
    page => page === checkout || (page.path === RESULT_PAGE && page.query.order_id === String(outcome.order_id)),
  )
  if (replacedPages.length) replacePages(replacedPages, RESULT_PAGE, outcome)
  else if (isPageOfCurrentUser(checkout)) openPage(RESULT_PAGE, outcome)
}

/** Fills missing fields of an order with what was known before it was loaded. */
function fillMissingFields(order: Order, previous?: Order): Order {
  if (!previous) return order
  const { adults, children } = order.party
  return {
    ...order,
    ...(!order.status && !order.isPaid && { state: previous.state, status: previous.status }),
    productType: order.productType || previous.productType,
    productName: order.productName || previous.productName,
    productId: order.productId ?? previous.productId,
    pictures: order.pictures.length ? order.pictures : previous.pictures,
    party: adults || children ? order.party : previous.party,
    departureDate: order.departureDate || previous.departureDate,
    amount: order.amount || previous.amount,
    currency: order.currency || previous.currency,
    createdAt: order.createdAt || previous.createdAt,
  }
}

interface OrderOptions {
  /** Used if the order has no currency. */
  currency?: string
  /** Shown until the order has loaded, and used for fields that it lacks. */
  initialData?: Order
}

/**
 * Loads an order of a tour or service, and reloads it whenever the screen is shown again: it may have been paid
 * elsewhere.
 */
export function useOrder(orderId: Id, { currency, initialData }: OrderOptions = {}) {
  const order = useLoad(
    async signal => {
      if (!orderId) throw new RefusedError(t('orderDetail.orderNotFound'))
      const { data } = await getOrder(orderId, signal)
      const order = fillMissingFields(data, initialData)
      return { data: { ...order, currency: order.currency || currency?.trim() || 'CNY' } }
    },
    { initialData: initialData, refetchOnShow: true },
  )
  useEvent('orderChanged', changed => changed === String(orderId) && void order.refetchInBackground())

  /** The tour's picture, for orders without one. */
  const tourPicture = shallowRef<string>()
  watch(
    // only for tours: `productId` is not a tour's id in orders of other product types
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

/**
 * Cancels an order of a tour or service, and emits `orderChanged`, so that screens reload it. Throws while its payment
 * is on its way. For shop orders, see `cancelShopOrder`.
 */
export async function cancelOrder(orderId: Id, reason: string) {
  if (isCapturing(orderId)) throw new RefusedError(t('payment.processing'))
  try {
    await cancelTourBooking(orderId, reason)
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}
