import { computed, shallowRef } from 'vue'
import { getAnyOrder, type Order } from '@/api/order'
import { orderCreate, type OrderRequest } from '@/api/preOrder'
import { getOrderDetail, getOrderList } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { payShopOrder } from '@/services/orders/paymentService'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { openPage } from '@/utils/screen/pageStack'
import { mayHaveArrived, RefusedError } from '@/utils/server/errors'
import { money } from '@/utils/text/money'

type Payment = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>
interface Shown {
  total: number
  currency?: string
}

/** The orders that have come of pre-orders: a second checkout of one, which a link may open meanwhile, makes no other. */
const made = new Map<string, string>()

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
  const orders = usePendingSubmission({
    kind: 'order',
    fetchRows: async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
    getKey: ({ id }) => String(id),
    fetchRow: async made => (await getOrderDetail(made)).data,
    isMatch: ({ payPrice }, { amount }) => !payPrice || payPrice === amount,
    repeatable: true,
    open: ({ orderId, currency }, note) => openPage('/pages/order_details/index', { order_id: orderId, currency: currency || note.currency }),
  })

  /** Gives another order where the buyer hears of it, and leaves it at that. */
  async function create(request: OrderRequest, wish: { amount: number; currency?: string }) {
    sent.value ??= request
    const of = request.preOrderNo
    const make = async () => made.get(of) ?? (await orderCreate(sent.value!)).data.orderNo
    const outcome = await orders.send({ ...wish, of }, make).catch(failure => {
      if (!mayHaveArrived(failure)) sent.value = undefined
      throw failure
    })
    if (outcome.kind === 'earlier') sent.value = undefined
    else made.set(of, (orderNo = outcome.kind === 'answered' ? outcome.answer : outcome.row.orderId))
    return outcome
  }

  /** Gives what the screen that tells the outcome is opened with; nothing where the buyer wants no order more. */
  async function settle(request: OrderRequest, payment: Payment, shown: Shown) {
    if (!orderNo) {
      const outcome = await create(request, { amount: shown.total, currency: shown.currency })
      if (outcome.kind === 'earlier') return outcome.row && { order_id: outcome.row.orderId, status: 0 as const }
    }
    return orders.pay({ amount: shown.total, currency: shown.currency, of: request.preOrderNo, made: orderNo }, () => payOnce(payment, shown))
  }

  async function payOnce(payment: Payment, shown: Shown) {
    order.value = (await getAnyOrder(orderNo)).data
    const { isPaid, state, amount } = order.value
    const outcome = (status: 0 | 1) => ({ order_id: orderNo, status })
    if (isPaid || state === 'cancelled') return outcome(1)
    const total = money(amount, order.value.currency || shown.currency)
    if (amount && total !== money(shown.total, shown.currency)) throw new RefusedError(t('orderConfirm.totalChanged', { total }))
    return outcome((await payShopOrder({ orderNo, ...payment })) === 'later' ? 0 : 1)
  }

  return { settle, isPlaced: computed(() => Boolean(sent.value)), amount: computed(() => order.value?.amount), currency: computed(() => order.value?.currency) }
}
