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

/** Order numbers by pre-order, so that a second checkout of the same pre-order creates no second order. */
const orderNumbers = new Map<string, string>()

/**
 * Creates the order of a pre-order, once only: after a lost response or a failed payment, the next attempt reuses the same
 * order, loads its current state, and pays it only if it is still unpaid.
 */
export function useShopOrder() {
  /** The first request. If its response was lost, the order may exist already. */
  const sent = shallowRef<OrderRequest>()
  /** The order as stored on the server. */
  const order = shallowRef<Order>()
  let orderNo = ''
  const orders = usePendingSubmission({
    kind: 'order',
    fetchRows: async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
    getKey: ({ id }) => String(id),
    fetchRow: async orderNumber => (await getOrderDetail(orderNumber)).data,
    isMatch: ({ payPrice }, { amount }) => !payPrice || payPrice === amount,
    repeatable: true,
    open: ({ orderId, currency }, note) => openPage('/pages/order_details/index', { order_id: orderId, currency: currency || note.currency }),
  })

  /** Creates the order. With the outcome "earlier", the user was shown an earlier order and chose not to create another. */
  async function create(request: OrderRequest, wish: { amount: number; currency?: string }) {
    sent.value ??= request
    const of = request.preOrderNo
    const createOnce = async () => orderNumbers.get(of) ?? (await orderCreate(sent.value!)).data.orderNo
    const outcome = await orders.send({ ...wish, of }, createOnce).catch(error => {
      if (!mayHaveArrived(error)) sent.value = undefined
      throw error
    })
    if (outcome.kind === 'earlier') sent.value = undefined
    else orderNumbers.set(of, (orderNo = outcome.kind === 'answered' ? outcome.answer : outcome.row.orderId))
    return outcome
  }

  /** Creates and pays the order. Returns the query for the result page, or undefined if the user chose not to create another order. */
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
