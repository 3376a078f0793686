import type { Order } from '@/api/order'
import { getOrderStatus } from '@/components/orders/orderStatus'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { t } from '@/locale/translator'

interface Attempt {
  /** From the query; "2" if the user cancelled the payment. */
  status?: string
  /** The error message, if the payment failed. */
  reason: string
  /** Whether the payment may still be confirmed. */
  waits: boolean
}

export interface Outcome {
  tone: StatusTone
  title: string
  busy?: boolean
  reason?: string
  /** Additional text below the title. */
  more?: string
}

/** The outcome of a payment. Only the order determines whether it is paid; "failed" means rejected or cancelled. */
export function outcomeOf(order: Pick<Order, 'state' | 'status' | 'isPaid' | 'paymentMethod'>, { status, reason, waits }: Attempt): Outcome {
  const failed = (why: string): Outcome => ({ tone: 'failed', title: t('orderPayStatus.paymentFailed'), reason: why })
  if (order.state === 'cancelled') return order.isPaid ? getOrderStatus(order) : failed(getOrderStatus(order).title)
  if (order.isPaid) return { tone: 'good', title: t('orderPayStatus.paymentSuccess') }
  if (order.state === 'other') return getOrderStatus(order)
  if (status === '2') return failed(t('orderPayStatus.cancelPayment'))
  if (reason) return failed(reason)
  if (status === '0' || order.paymentMethod === 'offline') return { tone: 'waiting', title: t('orderPayStatus.orderCreated'), more: t('orderPayStatus.awaitingPayment') }
  if (waits) return { tone: 'waiting', title: t('payment.processing'), busy: true }
  return getOrderStatus(order)
}

/** Translates the payment service's technical error messages; others are returned unchanged. */
export function readReason(message: string) {
  const text = message.toLowerCase()
  const includesAny = (...words: string[]) => words.some(word => text.includes(word))
  if (includesAny('currency_not_supported') || (includesAny('currency') && includesAny('not supported'))) return t('orderPayStatus.currencyNotSupported')
  if (includesAny('cancelled', 'canceled by user')) return t('orderPayStatus.cancelPayment')
  if (includesAny('payment failed', 'capture failed')) return t('orderPayStatus.paymentFailed')
  return message
}
