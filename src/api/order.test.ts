import { expect, test } from 'vitest'
import { orderSchema, orderLineSchema, getTravellerCounts } from './order'

const readFields = (fields: object) => orderSchema({ orderId: 7, ...fields })!

test.each<[object, string, boolean]>([
  [{ orderStatus: 'CREATED' }, 'pending', false],
  [{ status: 'pending' }, 'pending', false],
  [{ orderStatus: '', status: 'paid' }, 'paid', true],
  [{ order_status: 'PAID_SUCCESS' }, 'paid', true],
  [{ orderStatus: 'FINISHED' }, 'completed', true],
  [{ orderStatus: 'CANCELED' }, 'cancelled', false],
  [{ orderStatus: 'CANCELLED', paymentStatus: 'PAID' }, 'cancelled', true],
  // paid, but the status is not updated yet: it must not be paid again
  [{ orderStatus: 'CREATED', paymentStatus: 'PAID' }, 'paid', true],
  [{ orderStatus: 'PENDING', paid: 1 }, 'paid', true],
  // the shop returns the status as a display text
  [{ orderStatus: '待发货', paid: true, status: 0 }, 'paid', true],
  [{ orderStatus: '待付款', paid: false, status: 0 }, 'pending', false],
  [{ orderStatus: 'REFUNDING', paymentStatus: 'PAID' }, 'other', true],
  [{}, 'other', false],
])('an order with %j is %s', (fields, state, isPaid) => {
  expect(readFields(fields)).toMatchObject({ state, isPaid })
})

test('an order is read from the field names of every service', () => {
  const tourOrder = {
    id: 9,
    type: { name: 'travel' },
    productPayload: '{"productName":"Hunza","images":["","a.jpg"],"adults":2,"child":1,"participants":3}',
    totalAmount: '12.50',
  }
  expect(orderSchema(tourOrder)).toMatchObject({
    orderId: 9,
    orderNumber: '9',
    productType: 'TRAVEL',
    productName: 'Hunza',
    pictures: ['/a.jpg'],
    party: { adults: 2, children: 1 },
    quantity: 3,
    amount: 12.5,
  })
  expect(
    readFields({
      productPayload: '{garbled',
      images: 'https://a.example/b.jpg',
      payPrice: 3,
      payType: 'yue',
      createTime: '2027-01-31',
    }),
  ).toMatchObject({
    pictures: ['https://a.example/b.jpg'],
    quantity: undefined,
    amount: 3,
    paymentMethod: 'yue',
    createdAt: '2027-01-31',
  })
  expect(orderSchema({ orderStatus: 'PAID' })).toBeUndefined()
})

test('travellers without an age group count as adults, and an order line without a count as one item', () => {
  expect([
    getTravellerCounts({ adults: 0, children: 3 }),
    getTravellerCounts({ quantity: 3 }),
    getTravellerCounts(),
  ]).toEqual([
    { adults: 0, children: 3 },
    { adults: 3, children: 0 },
    { adults: 0, children: 0 },
  ])
  const lines = [{ num: 0, cartNum: 5 }, { payNum: 3 }, {}].map(line => orderLineSchema(line)!.count)
  expect(lines).toEqual([5, 3, 1])
  expect(orderLineSchema({ image: '/static/logo.png', images: { first: '', second: 'x.png' } })!.picture).toBe('/x.png')
  expect(
    orderLineSchema({ image: '/static/logo.png', images: [], productPayload: '{"images":["t.jpg"]}' })!.picture,
  ).toBe('/t.jpg')
})
