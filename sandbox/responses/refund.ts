/*
 * Handles refunds of paid shop orders, from the form data and the request itself to the decision.
 * The order object holds all the state: a request sets refundStatus to 1, and decide then moves it
 * to 2 when given or 3 when refused. The timer and the console command both go through decide, so
 * whichever comes first settles the request.
 */
import type { RefundRequest } from '../../src/api/shopOrder'
import { refuse } from '../protocol'
import { getOrderCurrency, toFullShopOrder, type ShopOrder } from '../shopOrders'
import { translate, parseTranslations } from '../texts'
import type { Feature } from '../world'

const REASONS = [
  'Arrived damaged | وصل تالفًا | 收到时已损坏',
  'Not what I ordered | ليس ما طلبته | 与订单不符',
  'Something is missing | ينقصه شيء | 少件或漏发',
  'Took too long | تأخر كثيرًا | 配送太慢',
  'I changed my mind | غيّرت رأيي | 不想要了',
].map(parseTranslations)

/** How long the shop takes to accept a refund, unless it is decided on the console before. */
const REFUND_DECISION_MS = 60_000

const refund: Feature = world => {
  // Another user's order gets the same answer as a missing one. Status 3 passes, so a user can ask
  // again after a refusal.
  const findRefundableOrder = (uid: number | undefined, no: string) => {
    const order =
      world.shopOrders.find(({ orderId, uid: owner }) => orderId === no && owner === uid) ??
      refuse('You have no order with this number')
    if (!order.paid) refuse('This order has not been paid')
    if (order.refundStatus === 1) refuse('You have asked for this refund already. The shop is looking into it.')
    if (order.refundStatus === 2) refuse('This order has been refunded')
    return order
  }

  // Returns false and changes nothing unless a request is open, so a settled refund is not booked
  // a second time. A missing or empty reason means that the refund is given.
  function decide(order: ShopOrder, rejectionReason?: string) {
    if (order.refundStatus !== 1) return false
    Object.assign(order, rejectionReason ? { refundStatus: 3, refundReason: rejectionReason } : { refundStatus: 2 })
    // Money goes back to the balance just for orders with payType 'yue'; for others the status
    // alone changes.
    if (!rejectionReason && order.payType === 'yue')
      world.book(
        order.uid,
        'nowMoney',
        order.payPrice,
        `Refund of ${order.orderId} | استرداد مبلغ ${order.orderId} | 退款 ${order.orderId}`,
      )
    return true
  }
  world.addCommand('refund', 'given|refused ORDER', (decision, no, ...reason) => {
    const order = world.shopOrders.find(({ orderId }) => orderId === no) ?? refuse('There is no such order')
    // The words after the order number become the reason. The default text matters: with an empty
    // reason, decide would give the refund instead of refusing it.
    if (!decide(order, decision === 'refused' ? reason.join(' ') || 'The seal has been opened' : undefined))
      refuse('Nobody has asked for this refund')
    return `The refund of ${no} was ${decision}`
  })

  return {
    'GET order/apply/refund/:no': ({ uid, params, language }) => {
      const order = findRefundableOrder(uid, params.no!)
      const { orderInfoList, totalNum, payPrice } = toFullShopOrder(order, world.goods, language)
      return { orderInfoList, totalNum, payPrice, currency: getOrderCurrency(order) }
    },
    'GET order/refund/reason': ({ language }) => REASONS.map(reason => translate(reason, language)),
    'POST order/refund': ({ uid, body }) => {
      const { uni, text } = body as RefundRequest
      const order = findRefundableOrder(uid, uni)
      if (!text) refuse('Please say why')
      // Clears the reason of an earlier refusal.
      Object.assign(order, { refundStatus: 1, refundReason: undefined })
      // Without unref, the waiting timer would keep the Node process alive for up to a minute.
      setTimeout(() => decide(order), REFUND_DECISION_MS).unref()
    },
  }
}

export default refund
