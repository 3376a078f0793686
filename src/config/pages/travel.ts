import type { PageRecord } from './record'

export default {
  '/pages/travel/index': { tab: true, query: ['tab'] },
  '/pages/paypal/checkout/index': {
    signIn: true,
    bar: 'green',
    name: 'PayPal Checkout',
    query: ['internalOrderId', 'orderId', 'order_number', 'totalPrice', 'amount', 'currency', 'description'],
  },
  '/pages/paypal/callback/index': { signIn: true, bar: 'green', name: 'PayPal Callback', query: ['internalOrderId', 'orderId', 'paypalOrderId', 'token', 'status'] },
  '/pages/travels/blogs/index': { bar: 'green' },
  '/pages/travels/travel_product_list/index': { bar: 'green' },
  '/pages/users/order_confirm/index': {
    signIn: true,
    bar: 'green',
    title: 'index.submitOrder',
    query: ['preOrderNo', 'type', 'addressId', 'is_address', 'order_type', 'order_data', 'orderId', 'currency'],
    once: 'preOrderNo',
    // travellers with their passports
    secret: ['order_data'],
  },
  '/pages/users/ai_order_list/index': { signIn: true, bar: 'green', title: 'index.myOrders' },
  '/pages/video/detail/index': { query: ['videoId'] },
  '/pages/order_pay_status/index': { signIn: true, text: 'black', query: ['order_id', 'order_number', 'amount', 'currency', 'method', 'status', 'msg'] },
  '/pages/users/ai_order_detail/index': { signIn: true, bar: 'green', title: 'orderDetail.title', query: ['orderId', 'currency'] },
  '/pages/travels/travel_product_album/index': { signIn: true, text: 'black', query: ['productCode'] },
  '/pages/travels/travel_product_detail/index': { signIn: true, query: ['id', 'openBooking'] },
} as const satisfies Record<string, PageRecord>
