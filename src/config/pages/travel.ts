import type { PageRecord } from './record'

export default {
  '/pages/travel/index': { tab: true },
  '/pages/paypal/checkout/index': { bar: 'green', name: 'PayPal Checkout' },
  '/pages/paypal/callback/index': { bar: 'green', name: 'PayPal Callback', query: ['internalOrderId', 'orderId', 'paypalOrderId', 'token', 'status'] },
  '/pages/travels/blogs/index': { bar: 'green' },
  '/pages/travels/travel_product_list/index': { bar: 'green' },
  '/pages/users/order_confirm/index': { bar: 'green', title: 'index.submitOrder', query: ['preOrderNo', 'addressId', 'is_address'] },
  '/pages/users/ai_order_list/index': { bar: 'green', title: 'index.myOrders' },
  '/pages/video/detail/index': {},
  '/pages/order_pay_status/index': {},
  '/pages/users/ai_order_detail/index': {},
  '/pages/travels/travel_product_album/index': {},
  '/pages/travels/travel_product_detail/index': { query: ['id'] },
} as const satisfies Record<string, PageRecord>
