/*
 * Answers the app's requests about shop orders: lists and counters, cancelling, deleting,
 * receiving, parcel tracking, QR codes and reviews. The handlers that need an order find it
 * through `getOrders`, which first calls `addDueTrackingEvents` and then keeps the orders of the
 * caller, so nobody reaches the order of another user. The orders live in `world.shopOrders`;
 * handlers change them in place or remove them from this array. The status goes forward here from
 * 1 to 2 on receipt, and from 2 to 3 with the last review; after that an order can be deleted.
 */
import qrcode from 'qrcode-generator'
import type { ProductReviewRequest } from '../../src/api/shopOrder'
import { returnCoupon } from '../coupons'
import { SHOP_CURRENCY, findProduct, findVariant } from '../goods'
import { refuse, type Call } from '../protocol'
import {
  addDueTrackingEvents,
  getOrderCurrency,
  addTrackingEvent,
  getParcel,
  toShopOrderLine,
  toShopOrderResponse,
  toTrackingRows,
  formatTimestamp,
  type ShopOrder,
} from '../shopOrders'
import { allowGuests, paginate, type Feature } from '../world'

/** Orders with a requested or completed refund are in a separate list. */
const isInOrderList = ({ refundStatus }: ShopOrder) => refundStatus === 0 || refundStatus === 3

/** The orders in each list of the app, by the value of its `type`. */
const FILTERS: Record<string, (order: ShopOrder) => boolean> = {
  // For paid orders the type is one higher than the status: a paid order with status 2 is in list
  // 3. Only lists 0 and 1 look at `paid`. An order with `refundStatus` 3 passes `isInOrderList`
  // and also belongs to list -3.
  0: order => isInOrderList(order) && !order.paid,
  1: order => isInOrderList(order) && order.paid && order.status === 0,
  2: order => isInOrderList(order) && order.status === 1,
  3: order => isInOrderList(order) && order.status === 2,
  4: order => isInOrderList(order) && order.status === 3,
  '-3': order => order.refundStatus > 0,
}

const shopOrder: Feature = world => {
  world.addCommand('parcel', 'lets every parcel of the shop take its next step', () => {
    // The filter is used for its effect: it calls `addTrackingEvent` once for each order of all
    // users, and the truthy results are counted.
    const movedCount = world.shopOrders.filter(order => addTrackingEvent(order)).length
    return movedCount ? `${movedCount} parcels have moved on` : 'Every parcel has arrived'
  })

  // The result is a new array that holds the same order objects. Changes to an order therefore
  // reach the world, but removing one has to be done on `world.shopOrders`.
  function getOrders({ uid }: Call) {
    addDueTrackingEvents(world.shopOrders)
    return world.shopOrders.filter(order => order.uid === uid)
  }
  const findOrder = (call: Call, matches: (order: ShopOrder) => boolean) =>
    getOrders(call).find(matches) ?? refuse('You have no order with this number')
  // A missing or unreadable id becomes `NaN`, which equals no id, so the request is refused like
  // one for an unknown order.
  const findById = (call: Call) => findOrder(call, ({ id }) => id === Number(call.body.id))
  const findByNumber = (call: Call) => findOrder(call, ({ orderId }) => orderId === call.params.no)
  // The order must be the object from `world.shopOrders` itself, as `indexOf` compares by
  // identity. With a copy the index would be -1, and `splice` would remove the last order instead.
  const deleteOrder = (order: ShopOrder) => void world.shopOrders.splice(world.shopOrders.indexOf(order), 1)

  return {
    'GET order/data': call => {
      const orders = getOrders(call)
      const count = (kind: string) => orders.filter(FILTERS[kind]!).length
      // Orders with `refundStatus` 2 count neither in the number of orders nor in the sum, while
      // those with 1 or 3 still do.
      const paid = orders.filter(order => order.paid && order.refundStatus !== 2)
      return {
        currency: SHOP_CURRENCY,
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
      // The filter is chosen before the page is cut, so page numbers refer to the chosen list. A
      // missing or unknown type is refused.
      const { list, ...page } = paginate(
        getOrders(call).filter(FILTERS[call.query.type ?? ''] ?? refuse('There is no such list')),
        call,
      )
      return { ...page, list: list.map(order => toShopOrderResponse(order, world.goods, call.language)) }
    },
    'POST order/cancel': call => {
      const order = findById(call)
      // This comes before any change, so a refused request leaves stock, coupon and points as they
      // were.
      if (order.paid) refuse('This order has been paid. You can ask for a refund.')
      const { uid, orderId, couponId, useIntegral, orderInfoList } = order
      // Each line gives its quantity back to its variant: a stock of 5 and a `payNum` of 2 make 7.
      // Products or variants that are no longer among the goods are skipped.
      for (const { productId, attrId, payNum } of orderInfoList) {
        const product = world.goods.find(({ id }) => id === productId)
        const variant = product && findVariant(product, attrId)
        if (variant) variant.stock += payNum
      }
      returnCoupon(world, uid, couponId)
      // Booked as a positive amount, so the points used for the order return to the user.
      world.book(
        uid,
        'integral',
        useIntegral,
        `Order ${orderId} cancelled | أُلغي الطلب ${orderId} | 订单 ${orderId} 已取消`,
      )
      deleteOrder(order)
    },
    'POST order/del': call => {
      const order = findById(call)
      if (order.status !== 3) refuse('Only completed orders can be deleted')
      deleteOrder(order)
    },
    'POST order/take': call => {
      const order = findById(call)
      if (order.status !== 1) refuse('There is nothing to receive for this order')
      // Status 2 moves the order from list 2 to list 3 and is the one status in which it can be
      // reviewed.
      Object.assign(order, { status: 2, movesAt: undefined })
    },
    'GET order/express/:no': call => {
      const order = findByNumber(call)
      const info = order.orderInfoList
        .map(line => toShopOrderLine(line, world.goods, call.language))
        .map(line => ({
          productImg: line.image,
          productName: line.productName,
          price: line.price,
          payNum: line.payNum,
        }))
      return {
        order: { ...getParcel(order), currency: getOrderCurrency(order), info },
        express: { list: toTrackingRows(order, call.language) },
      }
    },
    'POST qrcode/str2base64': allowGuests(({ body }) => {
      // Type 0 lets the library choose the smallest code that holds the text, and M is the medium
      // error correction. `make` has to run after `addData` and before the drawing. Modules and
      // margin are 8 pixels: a code of 21 modules is 21 * 8 + 2 * 8 = 184 pixels wide.
      const code = qrcode(0, 'M')
      code.addData(String(body.text))
      code.make()
      return { code: code.createDataURL(8, 8) }
    }),

    'POST order/product': call => {
      // The `orderId` of this request is compared with the numeric `id` of the order, not with its
      // `orderId`, and `uni` carries the `attrId` of the line.
      const order = findOrder(call, ({ id }) => id === Number(call.body.orderId))
      const line =
        order.orderInfoList.find(({ attrId }) => attrId === Number(call.body.uni)) ??
        refuse('This is not in your order')
      const { productId, suk, image, productName, price, payNum } = toShopOrderLine(line, world.goods, call.language)
      return {
        productId,
        sku: suk,
        image,
        storeName: productName,
        truePrice: price,
        cartNum: payNum,
        currency: getOrderCurrency(order),
      }
    },
    'POST order/comment': call => {
      const { orderNo, unique, comment, productScore, serviceScore, pics, productId, sku } =
        call.body as ProductReviewRequest
      const order = findOrder(call, ({ orderId }) => orderId === orderNo)
      // There is no conversion here, so `unique` must arrive as a number to match.
      const line = order.orderInfoList.find(({ attrId }) => attrId === unique) ?? refuse('This is not in your order')
      if (order.status !== 2 || line.isReply) refuse('You have reviewed this already')
      // The line is marked before all lines are checked, so that it counts itself. With two lines,
      // the first review leaves status 2 and the second sets 3.
      line.isReply = true
      if (order.orderInfoList.every(({ isReply }) => isReply)) order.status = 3
      const { id } = findProduct(world.goods, productId)
      const { nickname = '', avatar } = world.person(call.uid)!.record
      // A product score of 0 or one that is not a number gives way to the service score, and this
      // in turn to 5. `pics` arrives as the JSON text of an array.
      const review = {
        id: Date.now(),
        nickname,
        avatar,
        score: Number(productScore) || Number(serviceScore) || 5,
        createTime: formatTimestamp(Date.now()).slice(0, 10),
        sku,
        comment,
        pics: pics ? (JSON.parse(pics) as string[]) : [],
      }
      // Reviews are kept by product id, with the newest first.
      world.goodsReviews.set(id, [review, ...(world.goodsReviews.get(id) ?? [])])
    },
  }
}

export default shopOrder
