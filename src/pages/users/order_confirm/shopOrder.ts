import { computed, shallowRef } from 'vue'
import { getOrderDetail, type Order } from '@/api/order'
import { orderCreate, type OrderRequest } from '@/api/preOrder'
import { t } from '@/locale/translator'
import { payShopOrder } from '@/services/orders/paymentService'
import { isRefusal } from '@/utils/server/failure'
import { money } from '@/utils/text/money'

type Payment = Omit<Parameters<typeof payShopOrder>[0], 'orderNo'>

/**
 * The order that comes of a pre-order. It is made once: whatever becomes of an answer or a payment, the next attempt
 * sends the same order, reads how it stands, and pays it only if it still waits for its money.
 */
export function useShopOrder() {
  /** As it went out first. Only a refusal says that no order was made of it. */
  const sent = shallowRef<OrderRequest>()
  /** As the shop keeps it. */
  const order = shallowRef<Order>()
  let orderNo = ''

  async function place(request: OrderRequest) {
    sent.value ??= request
    orderNo ||= await orderCreate(sent.value).then(
      ({ data }) => data.orderNo,
      failure => {
        if (isRefusal(failure)) sent.value = undefined
        throw failure
      },
    )
    order.value = (await getOrderDetail(orderNo)).data
    return order.value
  }

  /** Gives what the screen that tells the outcome is opened with. */
  async function settle(request: OrderRequest, payment: Payment, shown: { total: number; currency?: string }) {
    const { isPaid, state, amount } = await place(request)
    const outcome = (status: 0 | 1) => ({ order_id: orderNo, status })
    if (isPaid || state === 'cancelled') return outcome(1)
    const total = money(amount, shown.currency)
    if (amount && total !== money(shown.total, shown.currency)) throw t('orderConfirm.totalChanged', { total })
    return outcome((await payShopOrder({ orderNo, ...payment })) ? 1 : 0)
  }

  return { settle, isPlaced: computed(() => Boolean(sent.value)), amount: computed(() => order.value?.amount) }
}
