/*
 * Covers how an order's fields decide its steps, its available actions and the tone of its refund.
 * The shopOrder function parses the fields first, then stepsOf and actionsOf work on the result.
 * Both lists are flattened to text, so their sequence is checked too.
 */
import { expect, test } from 'vitest'
import { shopOrder } from '@/api/shopOrder'
import { getRefundStatus } from '@/components/orders/orderStatus'
import { actionsOf, stepsOf } from './progress'

/**
 * Defaults describe an unpaid order with shipment; later fields override them.
 */
const order = (fields: object) => shopOrder({ id: 7, orderId: 'TS7', shippingType: 1, ...fields })!

// Logistics needs the delivery type "express", so "drone" leaves only receive. A refundStatus of 3
// removes the refund button, and type 1 removes both refund and again, which leaves delete at
// status 3.
test.each<[string, object, string, string]>([
  ['waits for its money', {}, '*payment shipment receipt review completed', 'cancel pay'],
  ['waits to be sent', { paid: 1, status: 0 }, 'payment *shipment receipt review completed', 'refund'],
  ['is on its way', { paid: 1, status: 1, deliveryType: 'express' }, 'payment shipment *receipt review completed', 'refund logistics receive'],
  ['is brought by an unknown kind of courier', { paid: 1, status: 1, deliveryType: 'drone' }, 'payment shipment *receipt review completed', 'refund receive'],
  ['is picked up by a group', { paid: 1, status: 2, shippingType: 2, combinationId: 4 }, 'payment pickup *review completed', 'refund group'],
  [
    'is on its way although its buyer wanted to give it back',
    { paid: 1, status: 1, deliveryType: 'express', refundStatus: 3, refundReason: 'Opened' },
    'payment shipment *receipt review completed',
    'logistics receive',
  ],
  ['is completed', { paid: 1, status: 3 }, 'payment shipment receipt review *completed', 'refund delete again'],
  ['is completed, and cannot be bought again', { paid: 1, status: 3, type: 1 }, 'payment shipment receipt review *completed', 'delete'],
])('an order that %s', (_, fields, steps, actions) => {
  // Only the step in state "now" gets an asterisk; done and later steps look the same here.
  expect(
    stepsOf(order(fields))
      .map(({ icon, state }) => (state === 'now' ? '*' : '') + icon)
      .join(' '),
  ).toBe(steps)
  expect(actionsOf(order(fields)).join(' ')).toBe(actions)
})

test('a refund without a reason is not refused yet', () => {
  // Status 3 appears twice, since the reason alone turns its tone from waiting to failed.
  const refunds = [{}, { refundStatus: 1 }, { refundStatus: 2 }, { refundStatus: 3 }, { refundStatus: 3, refundReason: 'Opened' }, { refundStatus: 4 }]
  expect(refunds.map(fields => getRefundStatus(order(fields))?.tone)).toEqual([undefined, 'waiting', 'good', 'waiting', 'failed', 'failed'])
})
