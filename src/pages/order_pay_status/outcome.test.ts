/*
 * Checks which result a payment page shows for an order and a payment attempt, and how error
 * messages are turned into readable reasons. The order function parses the raw fields into the
 * state and isPaid values that outcomeOf looks at before the attempt. Titles are compared as
 * English texts.
 */
import { expect, test } from 'vitest'
import { order } from '@/api/order'
import { outcomeOf, readReason, type Outcome } from './outcome'

/**
 * By default the attempt has no status, no reason and nothing to wait for.
 */
const getOutcome = (fields: object, attempt: object = {}) => outcomeOf(order({ orderId: 7, ...fields })!, { reason: '', waits: false, ...attempt })

// Several rows depend on the order of the checks in outcomeOf. "Refused" has status "0" and a
// reason; the reason is checked first, otherwise the title would be "Order Created". Status "2"
// and status "0" both win over waits.
test.each<[string, object, object, Partial<Outcome>]>([
  ['paid, whatever the way there said', { status: 'paid' }, { status: '0', reason: 'Payment Failed' }, { tone: 'good', title: 'Payment Successful' }],
  ['paid in the shop', { orderStatus: '待发货', paid: true }, { status: '1' }, { title: 'Payment Successful' }],
  ['completed', { orderStatus: 'COMPLETED' }, {}, { title: 'Payment Successful' }],
  ['on its way', { orderStatus: 'CREATED' }, { status: '1', waits: true }, { busy: true, title: 'Processing payment' }],
  ['still not there', { orderStatus: 'CREATED' }, { status: '1' }, { tone: 'waiting', title: 'Pending Payment' }],
  ['refused', { orderStatus: 'CREATED' }, { status: '0', reason: 'Card expired', waits: true }, { tone: 'failed', title: 'Payment Failed', reason: 'Card expired' }],
  ['given up by the payer', { orderStatus: 'CREATED' }, { status: '2', waits: true }, { title: 'Payment Failed', reason: 'Cancel Payment' }],
  ['only ordered', { orderStatus: '待付款', paid: false }, { status: '0', waits: true }, { tone: 'waiting', title: 'Order Created' }],
  ['cancelled before', { orderStatus: 'CANCELED' }, {}, { title: 'Payment Failed', reason: 'Order Cancelled' }],
  ['cancelled after it was paid', { orderStatus: 'CANCELLED', paymentStatus: 'PAID' }, {}, { tone: 'over', title: 'Order Cancelled' }],
])('a payment that was %s', (_, fields, attempt, outcome) => {
  expect(getOutcome(fields, attempt)).toMatchObject(outcome)
  // toMatchObject ignores extra properties, so an unexpected reason needs its own check.
  if (!outcome.reason) expect(getOutcome(fields, attempt).reason).toBeUndefined()
})

test.each([
  ['Error: CURRENCY_NOT_SUPPORTED', 'This currency is not supported by the PayPal account. Please use a different payment method.'],
  ['Payment was cancelled by user.', 'Cancel Payment'],
  ['Payment capture failed', 'Payment Failed'],
  ['Network error', 'Network error'],
  ['', ''],
])('"%s" is a reason for programs or for people', (text, shown) => {
  expect(readReason(text)).toBe(shown)
})
