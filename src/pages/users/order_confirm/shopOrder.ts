import { computed, shallowRef } from 'vue'
import { getAnyOrder, type Order } from '@/api/order'
import { orderCreate, type PlaceOrderRequest } from '@/api/preOrder'
import { getOrderDetail, getOrderList } from '@/api/shopOrder'
import { t } from '@/locale/translator'
import { payShopOrder } from '@/services/orders/paymentService'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { openPage } from '@/utils/screen/pageStack'
import { mayHaveArrived, RefusedError } from '@/utils/server/errors'
import { formatMoney } from '@/utils/text/money'

/** The payment method, channel and scene, as `payShopOrder` expects them. */
type PaymentOptions = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>
/** The total that the user has seen on the checkout. */
interface DisplayedTotal {
  total: number
  currency?: string
}

/** The number of the order that was created from each pre-order, so that opening the checkout again does not create a second one. */
const orderNumbers = new Map<string, string>()

/**
 * Creates an order of the shop from a pre-order, and pays it. If the payment fails, or the response is lost, the next
 * attempt does not create another order: it loads the first one and pays it if it is still unpaid.
 */
export function useShopOrder() {
  /** The request that created the order, or may have created it if the response was lost. Undefined if no order was created. */
  const sentRequest = shallowRef<PlaceOrderRequest>()
  /** The created order, loaded from the server before it is paid. */
  const order = shallowRef<Order>()
  let orderNo = ''
  /** Sends the order and its payment. If the response to the order is lost, the user's unpaid orders show whether it arrived. */
  const orderSubmission = usePendingSubmission({
    kind: 'order',
    fetchRows: async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
    getKey: ({ id }) => String(id),
    fetchRow: async orderNumber => (await getOrderDetail(orderNumber)).data,
    isMatch: ({ payPrice }, { amount }) => !payPrice || payPrice === amount,
    repeatable: true,
    open: ({ orderId, currency }, note) => openPage('/pages/order_details/index', { order_id: orderId, currency: currency || note.currency }),
  })

  /** Creates the order. The outcome "earlier" means that none was created: the user was shown an earlier order and did not want another one. */
  async function createOrder(request: PlaceOrderRequest, price: { amount: number; currency?: string }) {
    sentRequest.value ??= request
    const of = request.preOrderNo
    const createOnce = async () => orderNumbers.get(of) ?? (await orderCreate(sentRequest.value!)).data.orderNo
    const outcome = await orderSubmission.send({ ...price, of }, createOnce).catch(error => {
      if (!mayHaveArrived(error)) sentRequest.value = undefined
      throw error
    })
    if (outcome.kind === 'earlier') sentRequest.value = undefined
    else orderNumbers.set(of, (orderNo = outcome.kind === 'answered' ? outcome.answer : outcome.row.orderId))
    return outcome
  }

  /**
   * Creates and pays the order. Returns its id and payment status for the payment result page. If the user decides to keep an
   * earlier order instead, returns that one, or undefined if it is unknown.
   */
  async function placeAndPayOrder(request: PlaceOrderRequest, payment: PaymentOptions, displayedTotal: DisplayedTotal) {
    if (!orderNo) {
      const outcome = await createOrder(request, { amount: displayedTotal.total, currency: displayedTotal.currency })
      if (outcome.kind === 'earlier') return outcome.row && { order_id: outcome.row.orderId, status: 0 as const }
    }
    return orderSubmission.pay({ amount: displayedTotal.total, currency: displayedTotal.currency, of: request.preOrderNo, made: orderNo }, () =>
      payIfUnpaid(payment, displayedTotal),
    )
  }

  async function payIfUnpaid(payment: PaymentOptions, displayedTotal: DisplayedTotal) {
    order.value = (await getAnyOrder(orderNo)).data
    const { isPaid, state, amount } = order.value
    const toResult = (status: 0 | 1) => ({ order_id: orderNo, status })
    if (isPaid || state === 'cancelled') return toResult(1)
    const total = formatMoney(amount, order.value.currency || displayedTotal.currency)
    if (amount && total !== formatMoney(displayedTotal.total, displayedTotal.currency)) throw new RefusedError(t('orderConfirm.totalChanged', { total }))
    return toResult((await payShopOrder({ orderNo, ...payment })) === 'later' ? 0 : 1)
  }

  return {
    placeAndPayOrder,
    /** Also true while the order is being created, and after a lost response, because it may exist then. */
    isOrderPlaced: computed(() => Boolean(sentRequest.value)),
    amount: computed(() => order.value?.amount),
    currency: computed(() => order.value?.currency),
  }
}
