import type { Order } from '@/api/order'
import { t } from '@/locale/translator'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

/** Returns the chat message with which the user asks customer service for a refund. */
export function getRefundMessage({ orderNumber, productName, createdAt, amount, currency }: Order, reason: string) {
  const details = [
    [t('orderDetail.orderNumber'), orderNumber],
    [t('orderDetail.productName'), productName],
    [t('orderDetail.orderTime'), formatDateTime(createdAt)],
    [t('orderDetail.totalAmount'), formatMoney(amount, currency)],
  ]
  const lines = details.map(detail => detail.join(': '))
  return [
    t('orderDetail.refundRequestTitle'),
    '',
    ...lines,
    '',
    `${t('orderDetail.refundRequestReason')}: ${reason}`,
  ].join('\n')
}
