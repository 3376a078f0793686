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

/** The pages that show an order already: nobody should find it twice on the way back. */
export const findOrderPages = (orderId: Id) => openPages.value.filter(({ path, query }) => path === '/pages/users/ai_order_detail/index' && query.orderId === String(orderId))

const RESULT = '/pages/order_pay_status/index'

/** What came of a payment is told in place of its checkout. Whoever has left that meanwhile is told as well, or they would buy again. */
export function showPaymentResult(
  checkout: OpenPage,
  outcome: { order_id: Id; order_number?: string; status: 0 | 1 | 2; msg?: string; amount?: number; currency?: string; method?: PayType },
) {
  // nothing more is sent from there, though the screen still slides away
  checkout.isClosing = true
  // the screen that waited for this outcome has nothing more to say
  const old = openPages.value.filter(page => page === checkout || (page.path === RESULT && page.query.order_id === String(outcome.order_id)))
  if (old.length) replacePages(old, RESULT, outcome)
  else if (isPageOfCurrentUser(checkout)) openPage(RESULT, outcome)
}

/** What a record is silent about holds as it was known before. */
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
  /** Where the order names none. */
  currency?: string
  /** What is known of it already. */
  initialData?: Order
}

/** One order on view. It is asked for again whenever the screen comes back to view: it may have been paid elsewhere. */
export function useOrder(orderId: Id, { currency, initialData: first }: OrderOptions = {}) {
  const order = useLoad(
    async signal => {
      if (!orderId) throw new RefusedError(t('orderDetail.orderNotFound'))
      const { data } = await getOrder(orderId, signal)
      const order = completed(data, first)
      return { data: { ...order, currency: order.currency || currency?.trim() || 'CNY' } }
    },
    { first, refetchOnShow: true },
  )
  useEvent('orderChanged', changed => changed === String(orderId) && void order.refetchInBackground())

  /** That of its tour, where it has none itself. */
  const found = shallowRef<string>()
  watch(
    // the numbers of other products are those of the shop
    () => order.data?.productType === 'TRAVEL' && !order.data.pictures.length && order.data.productId,
    async productId => {
      if (productId === undefined || productId === false) return
      try {
        found.value = await getTourPicture(productId)
      } catch (failure) {
        console.warn('[Orders] No picture:', failure)
      }
    },
    { immediate: true },
  )
  return { order, picture: computed(() => order.data?.pictures[0] ?? found.value) }
}

/** Cancels an order, and lets the screens that show it load it anew. */
export async function cancelOrder(orderId: Id, reason: string) {
  try {
    await cancelTourBooking(orderId, reason)
  } finally {
    emitEvent('orderChanged', String(orderId))
  }
}
