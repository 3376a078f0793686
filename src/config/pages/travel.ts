import type { PageConfig } from './pageConfig'

export default {
  '/pages/travel/index': { tab: true, linkQuery: ['tab'] },
  '/pages/paypal/checkout/index': {
    signIn: true,
    titleBar: 'green',
    untranslatedTitle: 'PayPal Checkout',
    query: ['internalOrderId', 'orderId', 'order_number', 'totalPrice', 'amount', 'currency', 'description'],
  },
  '/pages/paypal/callback/index': {
    signIn: true,
    titleBar: 'green',
    untranslatedTitle: 'PayPal Callback',
    linkQuery: ['internalOrderId', 'orderId', 'paypalOrderId', 'token', 'status'],
  },
  '/pages/travels/blogs/index': { titleBar: 'green' },
  '/pages/travels/travel_product_list/index': { titleBar: 'green' },
  '/pages/users/order_confirm/index': {
    signIn: true,
    titleBar: 'green',
    title: 'index.submitOrder',
    query: ['preOrderNo', 'type', 'addressId', 'is_address', 'order_type', 'order_data', 'orderId', 'currency'],
    singleInstance: 'preOrderNo',
    // contains the passport numbers of travellers
    secretQuery: ['order_data'],
  },
  '/pages/users/ai_order_list/index': { signIn: true, titleBar: 'green', title: 'index.myOrders' },
  '/pages/video/detail/index': { linkQuery: ['videoId'] },
  '/pages/order_pay_status/index': {
    signIn: true,
    linkQuery: ['order_id'],
    query: ['order_number', 'amount', 'currency', 'method', 'status', 'msg'],
  },
  '/pages/users/ai_order_detail/index': {
    signIn: true,
    titleBar: 'green',
    title: 'orderDetail.title',
    linkQuery: ['orderId'],
    query: ['currency'],
  },
  '/pages/travels/travel_product_album/index': { signIn: true, linkQuery: ['productCode'] },
  '/pages/travels/travel_product_detail/index': { signIn: true, linkQuery: ['id'], query: ['openBooking'] },
} as const satisfies Record<string, PageConfig>
