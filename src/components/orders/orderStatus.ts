import type { Order, OrderState } from '@/api/order'
import type { ShopOrder } from '@/api/shopOrder'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import type { StatusTone } from '../StatusBadge.vue'

/** Colour and title of each order status. */
const LOOKS: Record<Exclude<OrderState, 'other'>, { tone: StatusTone; title: TextKey }> = {
  pending: { tone: 'waiting', title: 'orderDetail.statusPendingPayment' },
  paid: { tone: 'good', title: 'orderDetail.statusPaid' },
  completed: { tone: 'good', title: 'orderDetail.statusCompleted' },
  cancelled: { tone: 'over', title: 'orderDetail.statusCancelled' },
}

export function getOrderStatus({ state, status }: Pick<Order, 'state' | 'status'>): { tone: StatusTone; title: string } {
  if (state === 'other') return { tone: 'waiting', title: status || t('orderDetail.statusUnknown') }
  return { tone: LOOKS[state].tone, title: t(LOOKS[state].title) }
}

const METHODS: [RegExp, TextKey][] = [
  [/paypal/i, 'payment.paypal'],
  [/wechat|wx|weixin/i, 'payment.wechatPay'],
  [/alipay|zhifubao/i, 'payment.alipay'],
  [/^yue$/i, 'payment.balancePay'],
  [/^offline$/i, 'orderPayStatus.offlinePay'],
]

/** Returns the translated name of a payment method; each service has its own codes for them. */
export function getPayTypeName(method: string) {
  const key = METHODS.find(([pattern]) => pattern.test(method))?.[1]
  return key ? t(key) : method
}

const REFUNDS = {
  asked: { tone: 'waiting', title: 'orderDetails.merchantReviewing', text: 'orderDetails.refundRequestSuccess' },
  given: { tone: 'good', title: 'orderDetails.merchantRefunded', text: 'orderDetails.refundSuccess' },
  refused: { tone: 'failed', title: 'orderDetails.merchantRejected', text: 'orderDetails.rejectionReason' },
} as const satisfies Record<string, { tone: StatusTone; title: TextKey; text: TextKey }>

/** Returns the refund status of a shop order. A rejection without a reason is not final: the refund is still under review. */
export function getRefundStatus({ refundStatus, refundReason }: Pick<ShopOrder, 'refundStatus' | 'refundReason'>) {
  if (!refundStatus) return undefined
  if (refundStatus === 2) return REFUNDS.given
  return refundStatus === 1 || (refundStatus === 3 && !refundReason) ? REFUNDS.asked : REFUNDS.refused
}

/** Whether a refund is under review or completed. After a rejection, the order can still be received. */
export function isBeingReturned(order: Parameters<typeof getRefundStatus>[0]) {
  const refund = getRefundStatus(order)
  return Boolean(refund && refund !== REFUNDS.refused)
}

/** Returns the status text from the server, or else "paid" or "unpaid". */
export const getShopOrderStatusText = ({ orderStatus, paid }: Pick<ShopOrder, 'orderStatus' | 'paid'>) => orderStatus || t(paid ? 'orderDetails.paid' : 'orderDetails.unpaid')

/** Returns the status for an order card, where a refund takes precedence. */
export function getShopOrderStatus(order: ShopOrder): { tone: StatusTone; title: string } {
  const refund = getRefundStatus(order)
  if (refund) return { tone: refund.tone, title: t(refund.title) }
  const tone = order.status === 3 ? 'over' : order.paid && order.status !== 2 ? 'good' : 'waiting'
  return { tone, title: getShopOrderStatusText(order) }
}
