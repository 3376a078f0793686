/*
 * Lists, cancels and pays orders from two separate stores: world.shopOrders for the shop and
 * world.orders for the rest. Requests for the latter go through known, which finds only the
 * caller's own, and refuseUnlessUnpaid comes before they are paid or cancelled. Payment from the
 * balance is settled at once and PayPal on capture. WeChat is confirmed some time after the next
 * request for the order's details, with atWechat linking the two.
 */
import type { UnifiedOrderRequest } from '../../src/api/order'
import { isUnpaid, KINDS, productNameIn, type Order } from '../orders'
import { refuse, type Call } from '../protocol'
import { catchUp, pay as payInShop, showShopOrder } from '../shopOrders'
import { only, TERSE } from '../terse'
import type { Feature } from '../world'

/**
 * An amount of 1234.5 in MYR becomes 1,234.50 MYR.
 */
const priceOf = ({ totalAmount, currency }: Order) => `${totalAmount.toLocaleString('en', { minimumFractionDigits: 2 })} ${currency}`

/** Time until WeChat confirms a payment, in milliseconds. */
export const MOMENT = 2000

/** The payment data that the app passes to WeChat. */
export const forWechat = (id: number | string) => ({
  partnerid: '1900000109',
  prepayid: `wx${id}`,
  noncestr: 'sandbox',
  timestamp: String(Math.floor(Date.now() / 1000)),
  package: 'Sign=WXPay',
  sign: 'sandbox',
})

const order: Feature = world => {
  // Orders whose payment with WeChat has begun and whose details have not been requested since.
  const atWechat = new Set<number>()
  // Takes the id from the path, or else from the body, and compares it as text. Somebody else's
  // order is refused just like one that does not exist.
  const known = ({ uid, params, body }: Call, id: unknown = params.id ?? body.orderId) =>
    world.orders.find(order => String(order.orderId) === String(id) && order.uid === uid) ?? refuse('You have no order with this number')
  const show = (order: Order, { language }: Call) =>
    order.productType === 'TRAVEL' && order.productId === TERSE.tour ? only(order, 'orderId', 'orderStatus') : { ...order, productName: productNameIn(language, order) }

  // Changes the order in place, so the entry in world.orders is updated too.
  function change(order: Order, changes: Partial<Order>) {
    Object.assign(order, changes, { updatedAt: new Date().toISOString() })
  }
  function pay(order: Order, paymentMethod: string) {
    change(order, { orderStatus: 'PAID', paymentStatus: 'PAID', paymentMethod, paidAt: new Date().toISOString() })
  }
  // A paid order is tested first to get its own message; whatever else is not unpaid is reported
  // as cancelled.
  function refuseUnlessUnpaid(order: Order) {
    if (order.paymentStatus === 'PAID') refuse('This order has been paid already. You pay nothing more.')
    if (!isUnpaid(order)) refuse('This order was cancelled')
  }

  return {
    'GET orders/my': call => {
      const { productType, status } = call.query
      // Both filters are optional, but a status that KINDS does not list matches nothing.
      return world.orders
        .filter(order => order.uid === call.uid && (!productType || order.productType === productType) && (!status || KINDS[status]?.includes(order.orderStatus)))
        .map(order => show(order, call))
    },
    'GET orders/:id': call => show(known(call), call),
    'GET order/detail/:id': call => {
      // Both stores share this route: the shop is searched first, and known refuses what neither
      // has.
      const bought = world.shopOrders.find(({ orderId, uid }) => orderId === call.params.id && uid === call.uid)
      if (bought) {
        catchUp([bought])
        return showShopOrder(bought, world.goods, call.language)
      }
      // delete returns true just once per payment, so repeated requests start a single timer. The
      // order is tested again when the timer fires, because it may have been cancelled or paid
      // meanwhile.
      const order = known(call)
      // the app only requests the payment status after paying with WeChat
      if (atWechat.delete(order.orderId)) setTimeout(() => isUnpaid(order) && pay(order, 'wechat'), MOMENT).unref()
      // Runs before the timer fires, so the payment only shows in a later request.
      return show(order, call)
    },
    'PUT orders/tour-booking/:id/cancel': call => {
      const order = known(call)
      if (!call.query.reason?.trim()) refuse('Please say why')
      refuseUnlessUnpaid(order)
      change(order, { orderStatus: 'CANCELLED' })
    },

    'POST orders/payment/unified-order': call => {
      const { amount, currency, paymentMethod, remark } = call.body as UnifiedOrderRequest
      const order = known(call)
      refuseUnlessUnpaid(order)
      // The client sends the total it displayed, and a different amount or currency stops the
      // payment before it begins.
      if (order.totalAmount !== amount || order.currency !== currency) refuse(`The total has changed: it is ${priceOf(order)} now`)
      if (remark) order.remark = remark
      const { orderId, orderNumber } = order
      if (paymentMethod === 'paypal') {
        // The token identifies the payment and ends the address of its page. The order stays
        // unpaid until the capture request.
        const token = world.paypal.ask({ orderId, name: productNameIn(call.language, order), price: priceOf(order), isPhone: call.platform !== 'h5' })
        return { orderNumber, transactionId: token, paymentUrl: `http://${call.headers.get('host')}/api/paypal/${token}` }
      }
      if (paymentMethod === 'wechat') {
        // Nothing is marked as paid here; the request for the details does that.
        atWechat.add(orderId)
        return { orderNumber, paymentParams: forWechat(orderId) }
      }
      return refuse('There is no such way to pay')
    },
    'GET orders/payment/paypal/client-token': () => ({ clientToken: 'sandbox' }),
    'POST orders/payment/paypal/capture': call => {
      const order = known(call, call.body.internalOrderId)
      refuseUnlessUnpaid(order)
      // Has to precede pay, so that a capture that throws leaves the order unpaid.
      world.paypal.capture(call.body.paypalOrderId, order.orderId)
      pay(order, 'paypal')
    },

    'POST order/pay': ({ uid, platform, body: { orderNo, payType } }) => {
      const order = world.shopOrders.find(({ orderId, uid: owner }) => orderId === orderNo && owner === uid) ?? refuse('You have no order with this number')
      if (order.paid) refuse('This order has been paid already. You pay nothing more.')
      // Anything but yue only returns what the client needs to go on with WeChat and leaves the
      // order unpaid.
      if (payType !== 'yue') return platform === 'h5' ? { payType: 'weixinh5' } : { payType: 'weixin', jsConfig: forWechat(order.orderId) }
      // A balance equal to the price is enough. The check has to come before the booking.
      if ((world.person(uid)!.record.nowMoney ?? 0) < order.payPrice) refuse('Your balance is too low for this order')
      // The amount is negative because the wallet counts entries below 0 as spending.
      world.book(uid, 'nowMoney', -order.payPrice, `Order ${orderNo} | الطلب ${orderNo} | 订单 ${orderNo}`)
      payInShop(order, payType)
      return { payType }
    },
  }
}

export default order
