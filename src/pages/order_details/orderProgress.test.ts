/*
 * Checks the steps, the buttons and the refund tone that are derived from an order. Each case
 * builds its order through shopOrderSchema, so the functions get parsed data rather than hand-made
 * objects. Steps and actions are joined into one string each, which makes a wrong order fail as
 * well as a wrong item.
 */
import { expect, test } from 'vitest'
import { shopOrderSchema } from '@/api/shopOrder'
import { getRefundStatus } from '@/components/orders/orderStatus'
import { getOrderActions, getOrderSteps } from './orderProgress'

/**
 * The given fields come last and so replace the defaults, as shippingType 2 does for pickup.
 */
const createOrder = (fields: object) => shopOrderSchema({ id: 7, orderId: 'TS7', shippingType: 1, ...fields })!

// The asterisk marks the current step. An unpaid order counts as status -1 and thus stands at
// payment. With shippingType 2 there is no step for status 1, so status 2 leads from pickup
// straight to review.
test.each<[string, object, string, string]>([
  ['is unpaid', {}, '*payment shipment receipt review completed', 'cancel pay'],
  ['is paid but not sent', { paid: 1, status: 0 }, 'payment *shipment receipt review completed', 'refund'],
  [
    'has been sent',
    { paid: 1, status: 1, deliveryType: 'express' },
    'payment shipment *receipt review completed',
    'refund logistics receive',
  ],
  [
    'is delivered in an unknown way',
    { paid: 1, status: 1, deliveryType: 'drone' },
    'payment shipment *receipt review completed',
    'refund receive',
  ],
  [
    'was picked up after a group buy',
    { paid: 1, status: 2, shippingType: 2, combinationId: 4 },
    'payment pickup *review completed',
    'refund group',
  ],
  [
    'has been sent, after a refund request was rejected',
    { paid: 1, status: 1, deliveryType: 'express', refundStatus: 3, refundReason: 'Opened' },
    'payment shipment *receipt review completed',
    'logistics receive',
  ],
  ['is completed', { paid: 1, status: 3 }, 'payment shipment receipt review *completed', 'refund delete again'],
  [
    'is completed, with a video product, which cannot be refunded or bought again',
    { paid: 1, status: 3, type: 1 },
    'payment shipment receipt review *completed',
    'delete',
  ],
])('the steps and buttons of an order that %s', (_, fields, steps, actions) => {
  // Compares icons and the current step only; titles and the difference between done and later are
  // not covered.
  expect(
    getOrderSteps(createOrder(fields))
      .map(({ icon, state }) => (state === 'current' ? '*' : '') + icon)
      .join(' '),
  ).toBe(steps)
  expect(getOrderActions(createOrder(fields)).join(' ')).toBe(actions)
})

test('a refund with status 3 is under review until the server gives a reason for the rejection', () => {
  const refunds = [
    {},
    { refundStatus: 1 },
    { refundStatus: 2 },
    { refundStatus: 3 },
    { refundStatus: 3, refundReason: 'Opened' },
    { refundStatus: 4 },
  ]
  // An order without a refund has no status object, hence undefined.
  expect(refunds.map(fields => getRefundStatus(createOrder(fields))?.tone)).toEqual([
    undefined,
    'waiting',
    'good',
    'waiting',
    'failed',
    'failed',
  ])
})
