import { computed, shallowRef, watch } from 'vue'
import { cancelTourBooking, getOrder, type Order } from '@/api/order'
import { getTourPicture } from '@/api/travel'
import { t } from '@/locale/translator'
import { useLoad, type Loaded } from '@/utils/load/load'
import { onPageShow } from '@/utils/screen/page'
import { openPage, openPages, takePlaceOf, type OpenPage } from '@/utils/screen/pageStack'
import { isRefusal } from '@/utils/server/failure'
import type { Id } from '@/utils/server/read'

/** The pages that show an order already: nobody should find it twice on the way back. */
export const detailsOf = (orderId: Id) => openPages.value.filter(({ path, query }) => path === '/pages/users/ai_order_detail/index' && query.orderId === String(orderId))

/** What came of a payment is told in place of its checkout. Whoever has left that meanwhile is told as well, or they would buy again. */
export function tellOutcome(checkout: OpenPage, outcome: { order_id: Id; order_number?: string; status: 0 | 1 }) {
  // nothing more is sent from there, though the screen still slides away
  checkout.isDone = true
  if (openPages.value.includes(checkout)) takePlaceOf([checkout], '/pages/order_pay_status/index', outcome)
  else openPage('/pages/order_pay_status/index', outcome)
}

interface OrderOptions {
  /** Where the order names none. */
  currency?: string
  /** What is known of it already. */
  first?: Order
}

/** One order on view. It is asked for again whenever the screen comes back to view: it may have been paid elsewhere. */
export function useOrder(orderId: Id, { currency, first }: OrderOptions = {}) {
  const order = useLoad(
    async signal => {
      if (!orderId) throw t('orderDetail.orderNotFound')
      const { data } = await getOrder(orderId, signal)
      return { data: { ...data, currency: data.currency || currency?.trim() || 'CNY' } }
    },
    { immediate: false, first },
  )
  onPageShow(() => (order.state.answered ? order.renew() : order.refresh()))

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

/** Cancels an order on view. Where the answer is lost, the order tells whether it was heard. */
export async function cancelOrder(orderId: Id, reason: string, order: Loaded<Order>) {
  try {
    await cancelTourBooking(orderId, reason)
  } catch (failure) {
    await order.renew()
    if (isRefusal(failure) || order.data?.state !== 'cancelled') throw failure
  }
}
