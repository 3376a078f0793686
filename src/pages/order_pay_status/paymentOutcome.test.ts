import { expect, test } from 'vitest'
import { orderSchema } from '@/api/order'
import { getPaymentOutcome, translatePaymentError, type PaymentOutcome } from './paymentOutcome'

const getOutcome = (fields: object, attempt: object = {}) => getPaymentOutcome(orderSchema({ orderId: 7, ...fields })!, { reason: '', isConfirming: false, ...attempt })

test.each<[string, object, object, Partial<PaymentOutcome>]>([
  ['paid, although an error was reported', { status: 'paid' }, { status: '0', reason: 'Payment Failed' }, { tone: 'good', title: 'Payment Successful' }],
  ['paid in the shop', { orderStatus: '待发货', paid: true }, { status: '1' }, { title: 'Payment Successful' }],
  ['completed', { orderStatus: 'COMPLETED' }, {}, { title: 'Payment Successful' }],
  ['not yet confirmed', { orderStatus: 'CREATED' }, { status: '1', isConfirming: true }, { busy: true, title: 'Processing payment' }],
  ['not confirmed in time', { orderStatus: 'CREATED' }, { status: '1' }, { tone: 'waiting', title: 'Pending Payment' }],
  ['rejected', { orderStatus: 'CREATED' }, { status: '0', reason: 'Card expired', isConfirming: true }, { tone: 'failed', title: 'Payment Failed', reason: 'Card expired' }],
  ['cancelled by the user', { orderStatus: 'CREATED' }, { status: '2', isConfirming: true }, { title: 'Payment Failed', reason: 'Cancel Payment' }],
  ['not attempted', { orderStatus: '待付款', paid: false }, { status: '0', isConfirming: true }, { tone: 'waiting', title: 'Order Created' }],
  ['cancelled before', { orderStatus: 'CANCELED' }, {}, { title: 'Payment Failed', reason: 'Order Cancelled' }],
  ['cancelled after it was paid', { orderStatus: 'CANCELLED', paymentStatus: 'PAID' }, {}, { tone: 'over', title: 'Order Cancelled' }],
])('a payment that was %s', (_, fields, attempt, outcome) => {
  expect(getOutcome(fields, attempt)).toMatchObject(outcome)
  if (!outcome.reason) expect(getOutcome(fields, attempt).reason).toBeUndefined()
})

test.each([
  ['Error: CURRENCY_NOT_SUPPORTED', 'This currency is not supported by the PayPal account. Please use a different payment method.'],
  ['Payment was cancelled by user.', 'Cancel Payment'],
  ['Payment capture failed', 'Payment Failed'],
  ['Network error', 'Network error'],
  ['', ''],
])('"%s" is translated if it is a known error', (text, expected) => {
  expect(translatePaymentError(text)).toBe(expected)
})
