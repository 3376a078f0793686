import { ResponseVariants } from './responseVariants'

const booked = {
  orderId: 70001,
  orderNumber: '◆ TB-70001',
  orderStatus: 'CREATED',
  paymentStatus: 'UNPAID',
  productType: 'TRAVEL',
  productName: '◆ Five days in Malacca',
  productId: 1,
  productPayload: '{"images":["/pictures/food/curry-rice-17.jpg"],"participants":3,"adultCount":2,"childCount":1}',
  totalAmount: '199.00',
  currency: 'USD',
  paymentMethod: 'paypal',
  createdAt: '2027-01-02T10:00:00Z',
  paidAt: null,
  updatedAt: '2027-01-02T10:00:00Z',
}

/** Passed to the payment app unchanged. */
const forWechat = { appid: 'wx1', prepayid: 'wx7' }

/** The order service for bookings and other orders, and their payments. */
export default {
  'GET orders/my': [booked, { id: '70002', status: 'PAID', type: { name: 'RETAIL' } }],
  // the response may omit everything, even the id
  'GET orders/:id': new ResponseVariants(booked, { productName: '◆ Five days in Malacca' }),
  'GET orders/payment/paypal/client-token': { clientToken: 'for PayPal' },
  'POST orders/payment/unified-order': new ResponseVariants(
    { paymentParams: forWechat, qrCode: 'https://qr.example/T1' },
    { paymentUrl: 'https://paypal.example/approve', transactionId: 'T1', orderNumber: 'TB-70001' },
  ),
  'POST order/pay': new ResponseVariants({ payType: 'weixin', jsConfig: forWechat }, { payType: 'yue' }),
}
