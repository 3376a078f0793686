/*
 * Takes a purchase from the chosen goods to a placed order. Starting one stores its lines in
 * `known` under a new number; loading, pricing, listing coupons and ordering then look it up by
 * that number, and only for its owner. Ordering checks the delivery details and the goods again,
 * works out the price afresh, and only then changes stock, cart, coupon and points. A purchase
 * stays in `known` after it was ordered, marked with its order, so that repeated requests can be
 * recognised.
 */
import type { OrderRequest, PreOrderChoice } from '../../src/api/preOrder'
import { couponRow, spendCoupon } from '../coupons'
import { CURRENCY, goodsOf, pick, variantOf } from '../goods'
import { addressOf, linesFor, priceOf, SAMPLE, SAMPLE_ITEMS, showLines, usableCoupons, type PreOrder } from '../preOrders'
import { refuse, type Call } from '../protocol'
import { wallClock, type ShopOrder } from '../shopOrders'
import { pickUpStores } from '../stores'
import { TERSE } from '../terse'
import { open, pageOf, type Feature } from '../world'

const ORDERED = 'You have ordered this. You find it among your orders.'

const preOrder: Feature = world => {
  const known = new Map<string, PreOrder>()
  // Purchase numbers and order numbers share this counter. Counting up from the start time keeps
  // them distinct even when two are given out within one millisecond.
  let last = Date.now()

  function find({ uid, params, body }: Call) {
    // Routes with `:no` carry the number in the path, the others in the body. Another user's
    // purchase gets the same refusal as an unknown number.
    const found = known.get(params.no ?? body.preOrderNo)
    return found && found.uid === uid ? found : refuse('This purchase has ended. Please choose your goods again.')
  }

  /** Completes the purchase: updates the stock, the cart, the coupon and the points. */
  function take({ uid, lines }: PreOrder, { couponId }: OrderRequest, surplusIntegral: number) {
    for (const { productId, variantId, count, cartId } of lines) {
      // Nothing is awaited between the check in `order/create` and this line, so no other request
      // can take the goods in between.
      variantOf(goodsOf(world.goods, productId), variantId)!.stock -= count
      // A line whose `cartId` matches nothing in the cart gives -1, and splicing at -1 would
      // remove the last entry of the cart.
      const inCart = world.cart.findIndex(({ id }) => id === cartId)
      if (inCart >= 0) world.cart.splice(inCart, 1)
    }
    spendCoupon(world, uid, couponId)
    // `book` takes a change, not a balance: with 120 points before and 100 left over, -20 is
    // booked.
    world.book(uid, 'integral', surplusIntegral - (world.person(uid)!.record.integral ?? 0), 'Discount on an order | خصم على طلب | 订单抵扣')
  }

  return {
    'POST order/pre/order': ({ uid, body }) => {
      const preOrderNo = String(++last)
      known.set(preOrderNo, { uid: uid!, lines: linesFor(world, uid!, body.orderDetails) })
      return { preOrderNo }
    },

    'GET order/load/pre/:no': call => {
      const uid = call.uid!
      const sample = known.get(SAMPLE)
      // The sample purchase has a fixed number, so it is set up anew when another user loads it or
      // once it was ordered. This has to come before `find`, which would refuse in both cases or
      // return the finished purchase.
      if (call.params.no === SAMPLE && (sample?.uid !== uid || sample.order)) known.set(SAMPLE, { uid, lines: linesFor(world, uid, SAMPLE_ITEMS) })
      const found = find(call)
      if (found.order) refuse(ORDERED)
      const { record } = world.person(uid)!
      const addressId = world.addresses.find(address => address.uid === uid && address.isDefault)?.id ?? 0
      const lines = showLines(world, found, call.language)
      return {
        orderInfoVo: {
          ...priceOf(world, found, { addressId, couponId: 0, useIntegral: false, shippingType: 1 }),
          ...found.lines[0]?.promotion?.ids,
          orderDetailList: lines,
          orderProNum: lines.reduce((sum, { payNum }) => sum + payNum, 0),
          userBalance: record.nowMoney ?? 0,
          ...(!found.lines.some(({ productId }) => productId === TERSE.product) && { currency: CURRENCY, addressId, userIntegral: record.integral ?? 0 }),
        },
        yuePayStatus: '1',
        payWeixinOpen: '1',
        storeSelfMention: 'true',
      }
    },
    'POST order/computed/price': call => priceOf(world, find(call), call.body as PreOrderChoice),
    'GET coupons/order/:no': call => usableCoupons(world, find(call)).map(coupon => couponRow(coupon, call.language)),
    'GET store/list': open(call => pageOf(pickUpStores(call.language, call.query), call)),

    'POST order/create': call => {
      const found = find(call)
      const request = call.body as OrderRequest
      const written = JSON.stringify(request)
      // Repeating the identical request returns the order already made, so a retry does not order
      // twice. The JSON texts are compared, so a changed field, or even another order of the keys,
      // counts as a different request and is refused.
      if (found.order) return found.order.request === written ? { orderNo: found.order.no } : refuse(ORDERED)
      if (request.shippingType === 1 && !addressOf(world, found.uid, request.addressId)) refuse('Please say where to send it')
      if (request.shippingType === 2 && !(request.storeId && request.realName && request.phone)) refuse('Please say who picks it up, and where')
      // the last piece may have been sold in the meantime
      for (const { productId, variantId, count, promotion } of found.lines) {
        pick(goodsOf(world.goods, productId), variantId, count)
        promotion?.check(count)
      }
      const price = priceOf(world, found, request)
      // The order's `id` below reads `last` after this step, so it equals the digits in the order
      // number.
      const orderNo = `TS${++last}`
      const address = addressOf(world, found.uid, request.addressId)
      const { shippingType } = request
      const order: ShopOrder = {
        id: last,
        orderId: orderNo,
        uid: found.uid,
        paid: false,
        status: 0,
        road: [],
        refundStatus: 0,
        shippingType,
        storeId: shippingType === 2 ? Number(request.storeId) : undefined,
        realName: address?.realName ?? request.realName,
        userPhone: address?.phone ?? request.phone,
        userAddress: address ? [address.province, address.city, address.district, address.detail].filter(Boolean).join(' ') : '',
        proTotalPrice: price.proTotalFee,
        payPostage: price.freightFee,
        couponId: Number(request.couponId),
        couponPrice: price.couponFee,
        useIntegral: price.usedIntegral,
        deductionPrice: price.deductionPrice,
        payPrice: price.payFee,
        currency: CURRENCY,
        payType: request.payType,
        createTime: wallClock(Date.now()),
        mark: request.mark,
        orderInfoList: showLines(world, found, call.language),
      }
      world.shopOrders.unshift(order)
      for (const { promotion } of found.lines) promotion?.take(order)
      take(found, request, price.surplusIntegral)
      found.order = { no: orderNo, request: written }
      return { orderNo }
    },
  }
}

export default preOrder
