import type { Order } from '@/api/order'
import { t } from '@/locale/translator'
import { money } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

/** The message to customer service that requests a refund. */
export function refundRequest({ orderNumber, productName, createdAt, amount, currency }: Order, reason: string) {
  const facts = [
    [t('orderDetail.orderNumber'), orderNumber],
    [t('orderDetail.productName'), productName],
    [t('orderDetail.orderTime'), formatDateTime(createdAt)],
    [t('orderDetail.totalAmount'), money(amount, currency)],
  ]
  const lines = facts.map(fact => fact.join(': '))
  return [t('orderDetail.refundRequestTitle'), '', ...lines, '', `${t('orderDetail.refundRequestReason')}: ${reason}`].join('\n')
}
