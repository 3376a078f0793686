import type { Order } from '@/api/order'
import { getOrderStatus } from '@/components/orders/orderStatus'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { t } from '@/locale/translator'

interface Attempt {
  /** What the screen before tells: "2" when the payer changed their mind. */
  status?: string
  /** Why nothing was paid, in words for people. */
  reason: string
  /** The money may still be on its way. */
  waits: boolean
}

export interface Outcome {
  tone: StatusTone
  title: string
  busy?: boolean
  reason?: string
  /** What there is to add to the title. */
  more?: string
}

/** What came of a payment. The order alone says that it is paid; failed is only what was refused or cancelled. */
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

/** Why a payment failed, in words for people where the service speaks to programs. */
export function readReason(told: string) {
  const text = told.toLowerCase()
  const has = (...words: string[]) => words.some(word => text.includes(word))
  if (has('currency_not_supported') || (has('currency') && has('not supported'))) return t('orderPayStatus.currencyNotSupported')
  if (has('cancelled', 'canceled by user')) return t('orderPayStatus.cancelPayment')
  if (has('payment failed', 'capture failed')) return t('orderPayStatus.paymentFailed')
  return told
}
