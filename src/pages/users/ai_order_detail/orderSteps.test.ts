import { expect, test } from 'vitest'
import { orderSchema } from '@/api/order'
import { getOrderSteps } from './orderSteps'

const PAID = { paymentStatus: 'PAID', paidAt: '2' }

test.each<[string, object, string[]]>([
  ['is not paid yet', { orderStatus: 'PENDING' }, ['PendingPayment waits 1', 'Paid later']],
  ['is paid', { orderStatus: 'PAID' }, ['PendingPayment done 1', 'Paid now 3', 'Completed later']],
  ['is completed', { orderStatus: 'COMPLETED', ...PAID }, ['PendingPayment done 1', 'Paid done 2', 'Completed now 3']],
  ['was cancelled', { orderStatus: 'CANCELED' }, ['PendingPayment done 1', 'Cancelled now 3']],
  [
    'was cancelled after it was paid',
    { orderStatus: 'CANCELLED', ...PAID },
    ['PendingPayment done 1', 'Paid done 2', 'Cancelled now 3'],
  ],
  ['has neither a known status nor a creation time', { orderStatus: 'REFUNDING', createdAt: undefined }, []],
])('the timeline steps of an order that %s', (_, fields, steps) => {
  const parsedOrder = orderSchema({ orderId: 7, createdAt: '1', updatedAt: '3', ...fields })!
  expect(
    getOrderSteps(parsedOrder).map(({ title, state, time }) =>
      [title.replace('orderDetail.status', ''), state, time].filter(Boolean).join(' '),
    ),
  ).toEqual(steps)
})
