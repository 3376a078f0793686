/*
 * Checks the outcome shown after a checkout and the translation of payment errors. Raw order
 * fields pass through orderSchema, because payment can be expressed by status, paid, orderStatus
 * or paymentStatus, and getPaymentOutcome needs the parsed state and isPaid. The attempt matters
 * only for orders that are neither cancelled, paid nor in state "other".
 */
import { expect, test } from 'vitest'
import { orderSchema } from '@/api/order'
import { getPaymentOutcome, translatePaymentError, type PaymentOutcome } from './paymentOutcome'

/**
 * Without overrides, the attempt reports no status and no error, and confirmation is not awaited.
 */
const getOutcome = (fields: object, attempt: object = {}) =>
  getPaymentOutcome(orderSchema({ orderId: 7, ...fields })!, { reason: '', isConfirming: false, ...attempt })

// Expected outcomes are partial and name just the properties that matter to the case. An order
// cancelled before payment becomes a failure whose reason is the title of its order status; one
// cancelled after payment shows that status itself.
test.each<[string, object, object, Partial<PaymentOutcome>]>([
  [
    'a paid order, although the checkout reported an error',
    { status: 'paid' },
    { status: '0', reason: 'Payment Failed' },
    { tone: 'good', title: 'Payment Successful' },
  ],
  [
    'a paid order whose status is in Chinese',
    { orderStatus: '待发货', paid: true },
    { status: '1' },
    { title: 'Payment Successful' },
  ],
  ['a completed order', { orderStatus: 'COMPLETED' }, {}, { title: 'Payment Successful' }],
  [
    'a payment that is not confirmed yet',
    { orderStatus: 'CREATED' },
    { status: '1', isConfirming: true },
    { busy: true, title: 'Processing payment' },
  ],
  [
    'a payment that was not confirmed in time',
    { orderStatus: 'CREATED' },
    { status: '1' },
    { tone: 'waiting', title: 'Pending Payment' },
  ],
  [
    'a rejected payment',
    { orderStatus: 'CREATED' },
    { status: '0', reason: 'Card expired', isConfirming: true },
    { tone: 'failed', title: 'Payment Failed', reason: 'Card expired' },
  ],
  [
    'a payment that the user cancelled',
    { orderStatus: 'CREATED' },
    { status: '2', isConfirming: true },
    { title: 'Payment Failed', reason: 'Cancel Payment' },
  ],
  [
    'an order without a payment attempt',
    { orderStatus: '待付款', paid: false },
    { status: '0', isConfirming: true },
    { tone: 'waiting', title: 'Order Created' },
  ],
  [
    'an order that was cancelled before it was paid',
    { orderStatus: 'CANCELED' },
    {},
    { title: 'Payment Failed', reason: 'Order Cancelled' },
  ],
  [
    'an order that was cancelled after it was paid',
    { orderStatus: 'CANCELLED', paymentStatus: 'PAID' },
    {},
    { tone: 'over', title: 'Order Cancelled' },
  ],
])('the outcome shown for %s', (_, fields, attempt, outcome) => {
  expect(getOutcome(fields, attempt)).toMatchObject(outcome)
  // Rows without a reason must produce none, which the partial match above would not notice.
  if (!outcome.reason) expect(getOutcome(fields, attempt).reason).toBeUndefined()
})

// Matching ignores case and looks for parts of the message: "Payment capture failed" is found
// through "capture failed", as it does not contain "payment failed". Unknown messages stay as they
// are.
test.each([
  [
    'Error: CURRENCY_NOT_SUPPORTED',
    'This currency is not supported by the PayPal account. Please use a different payment method.',
  ],
  ['Payment was cancelled by user.', 'Cancel Payment'],
  ['Payment capture failed', 'Payment Failed'],
  ['Network error', 'Network error'],
  ['', ''],
])('the payment error "%s" is shown as "%s"', (text, expected) => {
  expect(translatePaymentError(text)).toBe(expected)
})
