import type { Order, OrderState } from '@/api/order'
import type { ShopOrder } from '@/api/shopOrder'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { isPaymentProcessing } from '@/services/sending/sendMoney'
import type { StatusTone } from '../StatusBadge.vue'

/** Tone and title of each order status. */
const STATUSES: Record<Exclude<OrderState, 'other'>, { tone: StatusTone; title: TextKey }> = {
  pending: { tone: 'waiting', title: 'orderDetail.statusPendingPayment' },
  paid: { tone: 'good', title: 'orderDetail.statusPaid' },
  completed: { tone: 'good', title: 'orderDetail.statusCompleted' },
  cancelled: { tone: 'over', title: 'orderDetail.statusCancelled' },
}

/** Returns the status of an order for display. */
export function getOrderStatus({ state, status }: Pick<Order, 'state' | 'status'>): {
  tone: StatusTone
  title: string
} {
  if (state === 'other') return { tone: 'waiting', title: status || t('orderDetail.statusUnknown') }
  return { tone: STATUSES[state].tone, title: t(STATUSES[state].title) }
}

const PAY_TYPE_NAMES: [RegExp, TextKey][] = [
  [/paypal/i, 'payment.paypal'],
  [/wechat|wx|weixin/i, 'payment.wechatPay'],
  [/alipay|zhifubao/i, 'payment.alipay'],
  [/^yue$/i, 'payment.balancePay'],
  [/^offline$/i, 'orderPayStatus.offlinePay'],
]

/**
 * Returns the translated name of a payment method. The server uses several codes for the same method; unknown codes are
 * returned unchanged.
 */
export function getPayTypeName(method: string) {
  const key = PAY_TYPE_NAMES.find(([pattern]) => pattern.test(method))?.[1]
  return key ? t(key) : method
}

const REFUND_STATUSES = {
  requested: { tone: 'waiting', title: 'orderDetails.merchantReviewing', text: 'orderDetails.refundRequestSuccess' },
  completed: { tone: 'good', title: 'orderDetails.merchantRefunded', text: 'orderDetails.refundSuccess' },
  rejected: { tone: 'failed', title: 'orderDetails.merchantRejected', text: 'orderDetails.rejectionReason' },
} as const satisfies Record<string, { tone: StatusTone; title: TextKey; text: TextKey }>

/**
 * Returns the refund status of a shop order for display; undefined if no refund was requested. `refundStatus` 3 means
 * "rejected" if there is a reason, otherwise "under review".
 */
export function getRefundStatus({ refundStatus, refundReason }: Pick<ShopOrder, 'refundStatus' | 'refundReason'>) {
  if (!refundStatus) return undefined
  if (refundStatus === 2) return REFUND_STATUSES.completed
  return refundStatus === 1 || (refundStatus === 3 && !refundReason)
    ? REFUND_STATUSES.requested
    : REFUND_STATUSES.rejected
}

/**
 * Whether a refund is under review or completed: such an order counts as closed. After a rejection, the order continues
 * as usual.
 */
export function hasActiveRefund(order: Parameters<typeof getRefundStatus>[0]) {
  const refund = getRefundStatus(order)
  return Boolean(refund && refund !== REFUND_STATUSES.rejected)
}

/**
 * Returns the status text of a shop order: the server's, or else "paid" or "unpaid". While its payment is processing,
 * the text says so, because the server may not know of it yet.
 */
export function getShopOrderStatusText({ orderId, paid }: Pick<ShopOrder, 'orderId' | 'paid'>, serverText?: string) {
  if (!paid && isPaymentProcessing(orderId)) return t('payment.processing')
  return serverText || t(paid ? 'orderDetails.paid' : 'orderDetails.unpaid')
}

/** Returns the status of a shop order for display in a list; if a refund was requested, the status of the refund. */
export function getShopOrderStatus(order: ShopOrder): { tone: StatusTone; title: string } {
  const refund = getRefundStatus(order)
  if (refund) return { tone: refund.tone, title: t(refund.title) }
  const tone = order.status === 3 ? 'over' : order.paid && order.status !== 2 ? 'good' : 'waiting'
  return { tone, title: getShopOrderStatusText(order, order.orderStatus) }
}
