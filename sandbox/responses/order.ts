import type { UnifiedOrderRequest } from '../../src/api/order'
import { isUnpaid, STATUSES_BY_FILTER, getProductName, type Order } from '../orders'
import { refuse, type Call } from '../protocol'
import { addDueTrackingEvents, markAsPaid as payInShop, toShopOrderResponse } from '../shopOrders'
import { pickFields, MINIMAL_RECORD_IDS } from '../terse'
import type { Feature } from '../world'

const formatPrice = ({ totalAmount, currency }: Order) =>
  `${totalAmount.toLocaleString('en', { minimumFractionDigits: 2 })} ${currency}`

/** Time until WeChat confirms a payment, in milliseconds. */
export const PAYMENT_CONFIRMATION_MS = 2000

/** Returns the payment data that the app passes to WeChat. */
export const createWechatPayment = (id: number | string) => ({
  partnerid: '1900000109',
  prepayid: `wx${id}`,
  noncestr: 'sandbox',
  timestamp: String(Math.floor(Date.now() / 1000)),
  package: 'Sign=WXPay',
  sign: 'sandbox',
})

const order: Feature = world => {
  const wechatOrderIds = new Set<number>()
  const findOrder = ({ uid, params, body }: Call, id: unknown = params.id ?? body.orderId) =>
    world.orders.find(order => String(order.orderId) === String(id) && order.uid === uid) ??
    refuse('You have no order with this number')
  const toOrderResponse = (order: Order, { language }: Call) =>
    order.productType === 'TRAVEL' && order.productId === MINIMAL_RECORD_IDS.tour
      ? pickFields(order, 'orderId', 'orderStatus')
      : { ...order, productName: getProductName(language, order) }

  function update(order: Order, changes: Partial<Order>) {
    Object.assign(order, changes, { updatedAt: new Date().toISOString() })
  }
  function pay(order: Order, paymentMethod: string) {
    update(order, { orderStatus: 'PAID', paymentStatus: 'PAID', paymentMethod, paidAt: new Date().toISOString() })
  }
  function refuseUnlessUnpaid(order: Order) {
    if (order.paymentStatus === 'PAID') refuse('This order has been paid already. You pay nothing more.')
    if (!isUnpaid(order)) refuse('This order was cancelled')
  }

  return {
    'GET orders/my': call => {
      const { productType, status } = call.query
      return world.orders
        .filter(
          order =>
            order.uid === call.uid &&
            (!productType || order.productType === productType) &&
            (!status || STATUSES_BY_FILTER[status]?.includes(order.orderStatus)),
        )
        .map(order => toOrderResponse(order, call))
    },
    'GET orders/:id': call => toOrderResponse(findOrder(call), call),
    'GET order/detail/:id': call => {
      const shopOrder = world.shopOrders.find(({ orderId, uid }) => orderId === call.params.id && uid === call.uid)
      if (shopOrder) {
        addDueTrackingEvents([shopOrder])
        return toShopOrderResponse(shopOrder, world.goods, call.language)
      }
      const order = findOrder(call)
      // the app only requests the payment status after paying with WeChat
      if (wechatOrderIds.delete(order.orderId))
        setTimeout(() => isUnpaid(order) && pay(order, 'wechat'), PAYMENT_CONFIRMATION_MS).unref()
      return { ...toOrderResponse(order, call), createTime: order.createdAt }
    },
    'PUT orders/tour-booking/:id/cancel': call => {
      const order = findOrder(call)
      if (!call.query.reason?.trim()) refuse('Please say why')
      refuseUnlessUnpaid(order)
      update(order, { orderStatus: 'CANCELLED' })
    },

    'POST orders/payment/unified-order': call => {
      const { amount, currency, paymentMethod, remark } = call.body as UnifiedOrderRequest
      const order = findOrder(call)
      refuseUnlessUnpaid(order)
      if (order.totalAmount !== amount || order.currency !== currency)
        refuse(`The total has changed: it is ${formatPrice(order)} now`)
      if (remark) order.remark = remark
      const { orderId, orderNumber } = order
      if (paymentMethod === 'paypal') {
        const token = world.paypal.createPayment({
          orderId,
          name: getProductName(call.language, order),
          price: formatPrice(order),
          isPhone: call.platform !== 'h5',
        })
        return {
          orderNumber,
          transactionId: token,
          paymentUrl: `http://${call.headers.get('host')}/api/paypal/${token}`,
        }
      }
      if (paymentMethod === 'wechat') {
        wechatOrderIds.add(orderId)
        return { orderNumber, paymentParams: createWechatPayment(orderId) }
      }
      return refuse('There is no such way to pay')
    },
    'GET orders/payment/paypal/client-token': () => ({ clientToken: 'sandbox' }),
    'POST orders/payment/paypal/capture': call => {
      const order = findOrder(call, call.body.internalOrderId)
      refuseUnlessUnpaid(order)
      world.paypal.capture(call.body.paypalOrderId, order.orderId)
      pay(order, 'paypal')
    },

    'POST order/pay': ({ uid, platform, body: { orderNo, payType } }) => {
      const order =
        world.shopOrders.find(({ orderId, uid: owner }) => orderId === orderNo && owner === uid) ??
        refuse('You have no order with this number')
      if (order.paid) refuse('This order has been paid already. You pay nothing more.')
      if (payType !== 'yue')
        return platform === 'h5'
          ? { payType: 'weixinh5' }
          : { payType: 'weixin', jsConfig: createWechatPayment(order.orderId) }
      if ((world.person(uid)!.record.nowMoney ?? 0) < order.payPrice) refuse('Your balance is too low for this order')
      world.book(uid, 'nowMoney', -order.payPrice, `Order ${orderNo} | الطلب ${orderNo} | 订单 ${orderNo}`)
      payInShop(order, payType)
      return { payType }
    },
  }
}

export default order
