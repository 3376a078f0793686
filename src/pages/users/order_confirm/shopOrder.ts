import { computed, shallowRef } from 'vue'
import type { Order } from '@/api/order'
import { orderCreate, type PlaceOrderRequest } from '@/api/preOrder'
import { getOrderDetail, getOrderList } from '@/api/shopOrder'
import { payShopOrder, type DisplayedTotal } from '@/services/orders/shopPayment'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { openPage } from '@/utils/screen/pageStack'
import { mayHaveArrived } from '@/utils/server/errors'

/** The payment method, channel and scene, as `payShopOrder` expects them. */
type PaymentOptions = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>

/**
 * The number of the order that was created from each pre-order, so that opening the checkout again does not create a
 * second one.
 */
const orderNumbers = new Map<string, string>()

/**
 * Creates an order of the shop from a pre-order, and pays it. If the payment fails, or the response is lost, the next
 * attempt does not create another order: it loads the first one and pays it if it is still unpaid.
 */
export function useShopOrder() {
  /**
   * The request that created the order, or may have created it if the response was lost. Undefined if no order was
   * created.
   */
  const sentRequest = shallowRef<PlaceOrderRequest>()
  /** The created order, loaded from the server before it is paid. */
  const order = shallowRef<Order>()
  let orderNo = ''
  /** Sends the order. If the response is lost, the user's unpaid orders show whether it has arrived. */
  const orderSubmission = usePendingSubmission({
    kind: 'order',
    fetchRows: async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
    getKey: ({ orderId }) => orderId,
    getCreatedKey: (orderNo: string) => orderNo,
    async fetchPaidOrder(orderNumber) {
      const { data } = await getOrderDetail(orderNumber)
      return data.paid ? data : undefined
    },
    isMatch: ({ payPrice }, { amount }) => !payPrice || payPrice === amount,
    repeatable: true,
    open: ({ orderId, currency }, note) =>
      openPage('/pages/order_details/index', { order_id: orderId, currency: currency || note.currency }),
  })

  /**
   * Creates the order. The outcome "earlier" means that none was created: the user has learnt of an earlier order
   * first.
   */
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
   * Creates and pays the order. Returns its id and payment status for the payment result page, or undefined if nothing
   * was created because the user has learnt of an earlier order first.
   */
  async function placeAndPayOrder(request: PlaceOrderRequest, payment: PaymentOptions, displayed: DisplayedTotal) {
    if (!orderNo) {
      const outcome = await createOrder(request, { amount: displayed.total ?? 0, currency: displayed.currency })
      if (outcome.kind === 'earlier') return undefined
    }
    const result = await payShopOrder({ orderNo, ...payment }, displayed, loadedOrder => (order.value = loadedOrder))
    // with status 1, the result page waits until the server has confirmed the payment
    return { order_id: orderNo, status: result === 'later' ? (0 as const) : (1 as const) }
  }

  return {
    placeAndPayOrder,
    /** Also true while the order is being created, and after a lost response, because it may exist then. */
    isOrderPlaced: computed(() => Boolean(sentRequest.value)),
    amount: computed(() => order.value?.amount),
    currency: computed(() => order.value?.currency),
  }
}
