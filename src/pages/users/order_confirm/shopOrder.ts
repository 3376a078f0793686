import { computed, shallowRef } from 'vue'
import { getOrderDetail, type Order } from '@/api/order'
import { orderCreate, type OrderRequest } from '@/api/preOrder'
import { getOrderList } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { payShopOrder } from '@/services/orders/paymentService'
import { useNoted } from '@/services/sending/noted'
import { openPage } from '@/utils/screen/pageStack'
import { isUnanswered } from '@/utils/server/failure'
import { money } from '@/utils/text/money'

type Payment = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>

/**
 * The order that comes of a pre-order. It is made once: whatever becomes of an answer or a payment, the next attempt
 * sends the same order, reads how it stands, and pays it only if it still waits for its money.
 */
export function useShopOrder() {
  /** As it went out first. Without an answer an order may have been made of it. */
  const sent = shallowRef<OrderRequest>()
  /** As the shop keeps it. */
  const order = shallowRef<Order>()
  let orderNo = ''
  const orders = useNoted({
    kind: 'order',
    rows: async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
    keyOf: ({ id }) => String(id),
    fits: ({ payPrice }, { amount }) => payPrice === amount,
    repeatable: true,
    open: ({ orderId }) => openPage('/pages/order_details/index', { order_id: orderId }),
  })

  async function create(request: OrderRequest, wish: { amount: number; currency?: string }) {
    const outcome = await orders.send({ ...wish, of: request.preOrderNo }, () => orderCreate(request))
    if ('answer' in outcome) return outcome.answer.data.orderNo
    return 'row' in outcome ? outcome.row.orderId : ''
  }

  async function place(request: OrderRequest, wish: { amount: number; currency?: string }) {
    sent.value ??= request
    orderNo ||= await create(sent.value, wish).catch(failure => {
      if (!isUnanswered(failure)) sent.value = undefined
      throw failure
    })
    order.value = (await getOrderDetail(orderNo)).data
    return order.value
  }

  /** Gives what the screen that tells the outcome is opened with. */
  async function settle(request: OrderRequest, payment: Payment, shown: { total: number; currency?: string }) {
    const { isPaid, state, amount } = await place(request, { amount: shown.total, currency: shown.currency })
    const outcome = (status: 0 | 1) => ({ order_id: orderNo, status })
    if (isPaid || state === 'cancelled') return outcome(1)
    const total = money(amount, shown.currency)
    if (amount && total !== money(shown.total, shown.currency)) throw t('orderConfirm.totalChanged', { total })
    return outcome((await payShopOrder({ orderNo, ...payment })) === 'later' ? 0 : 1)
  }

  return { settle, isPlaced: computed(() => Boolean(sent.value)), amount: computed(() => order.value?.amount) }
}
