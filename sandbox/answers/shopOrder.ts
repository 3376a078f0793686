/*
 * Answers the order pages of the shop: counts, lists, cancelling, receiving, tracking and reviews.
 * Orders live in `world.shopOrders`, and the order routes reach them through `ordersOf`, which
 * first runs `catchUp` and then keeps the caller's own. The routes change these shared objects
 * directly, so a new status shows in the next list or count. An order goes from status 1 to 2 when
 * received, and to 3 when its last line is reviewed.
 */
import qrcode from 'qrcode-generator'
import type { ReviewRequest } from '../../src/api/shopOrder'
import { returnCoupon } from '../coupons'
import { CURRENCY, goodsOf, variantOf } from '../goods'
import { refuse, type Call } from '../protocol'
import { catchUp, currencyOf, moveOn, parcelOf, showLine, showShopOrder, traceOf, wallClock, type ShopOrder } from '../shopOrders'
import { open, pageOf, type Feature } from '../world'

/** Orders with a requested or completed refund are in a separate list. */
const isBought = ({ refundStatus }: ShopOrder) => refundStatus === 0 || refundStatus === 3

/** Filters by the type of the list. */
const KINDS: Record<string, (order: ShopOrder) => boolean> = {
  // Unpaid and paid orders can share status 0, so `paid` separates this list from the next. An
  // order with `refundStatus` 3 passes `isBought` and is also above 0, so it appears both in its
  // ordinary list and under `-3`.
  0: order => isBought(order) && !order.paid,
  1: order => isBought(order) && order.paid && order.status === 0,
  2: order => isBought(order) && order.status === 1,
  3: order => isBought(order) && order.status === 2,
  4: order => isBought(order) && order.status === 3,
  '-3': order => order.refundStatus > 0,
}

const shopOrder: Feature = world => {
  world.onWord('parcel', 'lets every parcel of the shop take its next step', () => {
    // The filter is used for its effect: `moveOn` is called on each order and its result tells
    // whether that order moved.
    const moved = world.shopOrders.filter(order => moveOn(order)).length
    return moved ? `${moved} parcels have moved on` : 'Every parcel has arrived'
  })

  function ordersOf({ uid }: Call) {
    catchUp(world.shopOrders)
    return world.shopOrders.filter(order => order.uid === uid)
  }
  // The search covers the caller's orders alone, so another user's number is refused just like one
  // that does not exist.
  const known = (call: Call, is: (order: ShopOrder) => boolean) => ordersOf(call).find(is) ?? refuse('You have no order with this number')
  const byId = (call: Call) => known(call, ({ id }) => id === Number(call.body.id))
  const byNumber = (call: Call) => known(call, ({ orderId }) => orderId === call.params.no)
  // `indexOf` compares by identity, so this needs the object taken from `world.shopOrders`. A copy
  // would give -1, and `splice` would then remove the last order.
  const forget = (order: ShopOrder) => void world.shopOrders.splice(world.shopOrders.indexOf(order), 1)

  return {
    'GET order/data': call => {
      const orders = ordersOf(call)
      const count = (kind: string) => orders.filter(KINDS[kind]!).length
      // Orders with `refundStatus` 2 leave the total, while those with 1 or 3 still count. The sum
      // is rounded once at the end, so 0.1 and 0.2 give `0.30`.
      const paid = orders.filter(order => order.paid && order.refundStatus !== 2)
      return {
        currency: CURRENCY,
        orderCount: paid.length,
        sumPrice: paid.reduce((sum, { payPrice }) => sum + payPrice, 0).toFixed(2),
        unPaidCount: count('0'),
        unShippedCount: count('1'),
        receivedCount: count('2'),
        evaluatedCount: count('3'),
        completeCount: count('4'),
        refundCount: count('-3'),
      }
    },
    'GET order/list': call => {
      // A missing or unknown type is refused before paging. Only the orders on the requested page
      // are translated.
      const { list, ...page } = pageOf(ordersOf(call).filter(KINDS[call.query.type ?? ''] ?? refuse('There is no such list')), call)
      return { ...page, list: list.map(order => showShopOrder(order, world.goods, call.language)) }
    },
    'POST order/cancel': call => {
      const order = byId(call)
      if (order.paid) refuse('This order has been paid. You can ask for a refund.')
      const { uid, orderId, couponId, useIntegral, orderInfoList } = order
      // Cancelling undoes the purchase: stock, coupon and `integral` go back before the order is
      // removed. A product or variant that no longer exists is skipped.
      for (const { productId, attrId, payNum } of orderInfoList) {
        const of = world.goods.find(({ id }) => id === productId)
        const variant = of && variantOf(of, attrId)
        if (variant) variant.stock += payNum
      }
      returnCoupon(world, uid, couponId)
      world.book(uid, 'integral', useIntegral, `Order ${orderId} cancelled | أُلغي الطلب ${orderId} | 订单 ${orderId} 已取消`)
      forget(order)
    },
    'POST order/del': call => {
      const order = byId(call)
      if (order.status !== 3) refuse('Only completed orders can be deleted')
      forget(order)
    },
    'POST order/take': call => {
      const order = byId(call)
      if (order.status !== 1) refuse('There is nothing to receive for this order')
      // Receiving works once, as a second call finds status 2 and is refused.
      Object.assign(order, { status: 2, movesAt: undefined })
    },
    'GET order/express/:no': call => {
      const order = byNumber(call)
      const info = order.orderInfoList
        .map(line => showLine(line, world.goods, call.language))
        .map(line => ({ productImg: line.image, productName: line.productName, price: line.price, payNum: line.payNum }))
      return { order: { ...parcelOf(order), currency: currencyOf(order), info }, express: { list: traceOf(order, call.language) } }
    },
    'POST qrcode/str2base64': open(({ body }) => {
      // Type 0 lets the library choose the smallest code that fits, and `make` must follow
      // `addData`. Cells and margin are 8 pixels: a code of 21 cells is 21 × 8 + 16 = 184 pixels
      // wide.
      const code = qrcode(0, 'M')
      code.addData(String(body.text))
      code.make()
      return { code: code.createDataURL(8, 8) }
    }),

    'POST order/product': call => {
      // `orderId` in this request is the numeric `id`, whereas the review below finds its order by
      // the order number.
      const order = known(call, ({ id }) => id === Number(call.body.orderId))
      const line = order.orderInfoList.find(({ attrId }) => attrId === Number(call.body.uni)) ?? refuse('This is not in your order')
      const { productId, suk, image, productName, price, payNum } = showLine(line, world.goods, call.language)
      return { productId, sku: suk, image, storeName: productName, truePrice: price, cartNum: payNum, currency: currencyOf(order) }
    },
    'POST order/comment': call => {
      const { orderNo, unique, comment, productScore, serviceScore, pics, productId, sku } = call.body as ReviewRequest
      const order = known(call, ({ orderId }) => orderId === orderNo)
      const line = order.orderInfoList.find(({ attrId }) => attrId === unique) ?? refuse('This is not in your order')
      if (order.status !== 2 || line.isReply) refuse('You have reviewed this already')
      // The line is marked before the check so that it counts itself. With two lines, the first
      // review leaves the order at status 2 and the second moves it to 3.
      line.isReply = true
      if (order.orderInfoList.every(({ isReply }) => isReply)) order.status = 3
      const { id } = goodsOf(world.goods, productId)
      const { nickname = '', avatar } = world.person(call.uid)!.record
      // A score of 0 or a missing one falls through to the next, and finally to 5.
      const review = {
        id: Date.now(),
        nickname,
        avatar,
        score: Number(productScore) || Number(serviceScore) || 5,
        createTime: wallClock(Date.now()).slice(0, 10),
        sku,
        comment,
        pics: pics ? (JSON.parse(pics) as string[]) : [],
      }
      // A new array puts the latest review first, and a product without reviews starts from an
      // empty list.
      world.goodsReviews.set(id, [review, ...(world.goodsReviews.get(id) ?? [])])
    },
  }
}

export default shopOrder
