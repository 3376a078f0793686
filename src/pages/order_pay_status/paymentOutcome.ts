import type { Order } from '@/api/order'
import { getOrderStatus } from '@/components/orders/orderStatus'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { t } from '@/locale/translator'

/** What the checkout reported about the payment. */
interface PaymentAttempt {
  /** "0" failed or not attempted, "1" approved, "2" cancelled by the user. */
  status?: string
  /** The error message; empty if there was none. */
  reason: string
  /** Whether the page is still waiting for the server to confirm the payment. */
  isConfirming: boolean
}

export interface PaymentOutcome {
  tone: StatusTone
  title: string
  /** Whether the payment is still being confirmed. */
  busy?: boolean
  /** Why the payment failed. */
  reason?: string
  /** Additional text below the title. */
  description?: string
}

/**
 * Returns what to show after a checkout. Only the order tells whether it is paid; the attempt explains why it is not.
 */
export function getPaymentOutcome(
  order: Pick<Order, 'state' | 'status' | 'isPaid' | 'paymentMethod'>,
  { status, reason, isConfirming }: PaymentAttempt,
): PaymentOutcome {
  const createFailure = (reason: string): PaymentOutcome => ({
    tone: 'failed',
    title: t('orderPayStatus.paymentFailed'),
    reason,
  })
  if (order.state === 'cancelled')
    return order.isPaid ? getOrderStatus(order) : createFailure(getOrderStatus(order).title)
  if (order.isPaid) return { tone: 'good', title: t('orderPayStatus.paymentSuccess') }
  if (order.state === 'other') return getOrderStatus(order)
  if (status === '2') return createFailure(t('orderPayStatus.cancelPayment'))
  if (reason) return createFailure(reason)
  if (status === '0' || order.paymentMethod === 'offline')
    return {
      tone: 'waiting',
      title: t('orderPayStatus.orderCreated'),
      description: t('orderPayStatus.awaitingPayment'),
    }
  if (isConfirming) return { tone: 'waiting', title: t('payment.processing'), busy: true }
  return getOrderStatus(order)
}

/** Translates the known error messages of payment services, and returns others unchanged. */
export function translatePaymentError(message: string) {
  const text = message.toLowerCase()
  const includesAny = (...words: string[]) => words.some(word => text.includes(word))
  if (includesAny('currency_not_supported') || (includesAny('currency') && includesAny('not supported')))
    return t('orderPayStatus.currencyNotSupported')
  if (includesAny('cancelled', 'canceled by user')) return t('orderPayStatus.cancelPayment')
  if (includesAny('payment failed', 'capture failed')) return t('orderPayStatus.paymentFailed')
  return message
}
