import { computed, shallowRef } from 'vue'
import type { Order, OrderLine } from '@/api/order'
import { orderCreate, type PlaceOrderRequest } from '@/api/preOrder'
import { t } from '@/locale/translator'
import { payShopOrder, type DisplayedTotal } from '@/services/orders/shopPayment'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { openPages } from '@/utils/screen/pageStack'
import { mayHaveArrived } from '@/utils/server/errors'

/** The payment method, channel and scene, as `payShopOrder` expects them. */
type PaymentOptions = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>

/** What the user has seen before ordering. */
interface DisplayedOrder extends DisplayedTotal {
  lines: OrderLine[]
  total: number
}

/**
 * The number of the order that was created from each pre-order, so that opening the checkout again does not create a
 * second one.
 */
const orderNumbers = new Map<string, string>()

/**
 * Creates an order of the shop from a pre-order, and pays it. If the payment fails, or a response is lost, the next
 * attempt looks for the first order and pays it if it is still unpaid.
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
  const { page } = usePage()

  async function createOrder(request: PlaceOrderRequest, { lines, total }: DisplayedOrder) {
    const sent = (sentRequest.value ??= request)
    try {
      orderNo = orderNumbers.get(sent.preOrderNo) ?? (await orderCreate(sent, lines, total)).data.orderNo
      orderNumbers.set(sent.preOrderNo, orderNo)
    } catch (error) {
      if (!mayHaveArrived(error)) sentRequest.value = undefined
      throw error
    }
  }

  /**
   * Creates and pays the order. Returns its id and payment status for the payment result page, or undefined if the user
   * has left the checkout before, or declines to pay because of an earlier payment.
   */
  async function placeAndPayOrder(request: PlaceOrderRequest, payment: PaymentOptions, displayed: DisplayedOrder) {
    // the user may have left while the balance and the address were checked
    if (!openPages.value.includes(page)) return undefined
    if (!orderNo) await createOrder(request, displayed)
    let hasLeft = false
    const result = await payShopOrder({ orderNo, ...payment }, displayed, loadedOrder => {
      order.value = loadedOrder
      // a user who has left the checkout meanwhile may be buying the same again: the result page says that it is unpaid
      hasLeft = !openPages.value.includes(page)
      return !hasLeft
    })
    if (!result && !hasLeft) return undefined
    // the result page says so too, but may fail to load the order
    if (result === 'paid' || result === 'paidBefore') showToast({ text: t('payment.success'), icon: 'success' })
    // with status 1, the result page waits until the server has confirmed the payment
    return { order_id: orderNo, status: hasLeft || result === 'later' ? (0 as const) : (1 as const) }
  }

  return {
    placeAndPayOrder,
    /** Also true while the order is being created, and after a lost response, because it may exist then. */
    isOrderPlaced: computed(() => Boolean(sentRequest.value)),
    /** Returns whether the order has certainly been created. */
    hasOrderNumber: () => Boolean(orderNo),
    amount: computed(() => order.value?.amount),
    currency: computed(() => order.value?.currency),
  }
}
