import type { PlaceOrderRequest, CheckoutChoices } from '../../src/api/preOrder'
import { toCouponRow, spendCoupon } from '../coupons'
import { SHOP_CURRENCY, findProduct, checkStock, findVariant } from '../goods'
import {
  findAddress,
  createLines,
  calculatePrice,
  SAMPLE_PRE_ORDER_NO,
  SAMPLE_ITEMS,
  toOrderLines,
  getUsableCoupons,
  type PreOrder,
} from '../preOrders'
import { refuse, type Call } from '../protocol'
import { formatTimestamp, type ShopOrder } from '../shopOrders'
import { getPickUpStores } from '../stores'
import { MINIMAL_RECORD_IDS } from '../terse'
import { allowGuests, paginate, type Feature } from '../world'

const ALREADY_ORDERED_TEXT = 'You have ordered this. You find it among your orders.'

const preOrder: Feature = world => {
  const preOrders = new Map<string, PreOrder>()
  let lastNumber = Date.now()

  function findPreOrder({ uid, params, body }: Call) {
    const preOrder = preOrders.get(params.no ?? body.preOrderNo)
    return preOrder && preOrder.uid === uid
      ? preOrder
      : refuse('This purchase has ended. Please choose your goods again.')
  }

  /** Completes the purchase: updates the stock, the cart, the coupon and the points. */
  function completePurchase({ uid, lines }: PreOrder, { couponId }: PlaceOrderRequest, surplusIntegral: number) {
    for (const { productId, variantId, count, cartId } of lines) {
      findVariant(findProduct(world.goods, productId), variantId)!.stock -= count
      const cartIndex = world.cart.findIndex(({ id }) => id === cartId)
      if (cartIndex >= 0) world.cart.splice(cartIndex, 1)
    }
    spendCoupon(world, uid, couponId)
    world.book(
      uid,
      'integral',
      surplusIntegral - (world.person(uid)!.record.integral ?? 0),
      'Discount on an order | خصم على طلب | 订单抵扣',
    )
  }

  return {
    'POST order/pre/order': ({ uid, body }) => {
      const preOrderNo = String(++lastNumber)
      preOrders.set(preOrderNo, { uid: uid!, lines: createLines(world, uid!, body.orderDetails) })
      return { preOrderNo }
    },

    'GET order/load/pre/:no': call => {
      const uid = call.uid!
      const sample = preOrders.get(SAMPLE_PRE_ORDER_NO)
      if (call.params.no === SAMPLE_PRE_ORDER_NO && (sample?.uid !== uid || sample.order))
        preOrders.set(SAMPLE_PRE_ORDER_NO, { uid, lines: createLines(world, uid, SAMPLE_ITEMS) })
      const preOrder = findPreOrder(call)
      if (preOrder.order) refuse(ALREADY_ORDERED_TEXT)
      const { record } = world.person(uid)!
      const addressId = world.addresses.find(address => address.uid === uid && address.isDefault)?.id ?? 0
      const lines = toOrderLines(world, preOrder, call.language)
      return {
        orderInfoVo: {
          ...calculatePrice(world, preOrder, { addressId, couponId: 0, useIntegral: false, shippingType: 1 }),
          ...preOrder.lines[0]?.promotion?.ids,
          orderDetailList: lines,
          orderProNum: lines.reduce((sum, { payNum }) => sum + payNum, 0),
          userBalance: record.nowMoney ?? 0,
          ...(!preOrder.lines.some(({ productId }) => productId === MINIMAL_RECORD_IDS.product) && {
            currency: SHOP_CURRENCY,
            addressId,
            userIntegral: record.integral ?? 0,
          }),
        },
        yuePayStatus: '1',
        payWeixinOpen: '1',
        storeSelfMention: 'true',
      }
    },
    'POST order/computed/price': call => calculatePrice(world, findPreOrder(call), call.body as CheckoutChoices),
    'GET coupons/order/:no': call =>
      getUsableCoupons(world, findPreOrder(call)).map(coupon => toCouponRow(coupon, call.language)),
    'GET store/list': allowGuests(call => paginate(getPickUpStores(call.language, call.query), call)),

    'POST order/create': call => {
      const preOrder = findPreOrder(call)
      const request = call.body as PlaceOrderRequest
      const requestText = JSON.stringify(request)
      if (preOrder.order)
        return preOrder.order.request === requestText ? { orderNo: preOrder.order.no } : refuse(ALREADY_ORDERED_TEXT)
      if (request.shippingType === 1 && !findAddress(world, preOrder.uid, request.addressId))
        refuse('Please say where to send it')
      if (request.shippingType === 2 && !(request.storeId && request.realName && request.phone))
        refuse('Please say who picks it up, and where')
      // the last piece may have been sold in the meantime
      for (const { productId, variantId, count, promotion } of preOrder.lines) {
        checkStock(findProduct(world.goods, productId), variantId, count)
        promotion?.check(count)
      }
      const price = calculatePrice(world, preOrder, request)
      const orderNo = `TS${++lastNumber}`
      const address = findAddress(world, preOrder.uid, request.addressId)
      const { shippingType } = request
      const order: ShopOrder = {
        id: lastNumber,
        orderId: orderNo,
        uid: preOrder.uid,
        paid: false,
        status: 0,
        trackingEvents: [],
        refundStatus: 0,
        shippingType,
        storeId: shippingType === 2 ? Number(request.storeId) : undefined,
        realName: address?.realName ?? request.realName,
        userPhone: address?.phone ?? request.phone,
        userAddress: address
          ? [address.province, address.city, address.district, address.detail].filter(Boolean).join(' ')
          : '',
        proTotalPrice: price.proTotalFee,
        payPostage: price.freightFee,
        couponId: Number(request.couponId),
        couponPrice: price.couponFee,
        useIntegral: price.usedIntegral,
        deductionPrice: price.deductionPrice,
        payPrice: price.payFee,
        currency: SHOP_CURRENCY,
        payType: request.payType,
        createTime: formatTimestamp(Date.now()),
        mark: request.mark,
        orderInfoList: toOrderLines(world, preOrder, call.language),
      }
      world.shopOrders.unshift(order)
      for (const { promotion } of preOrder.lines) promotion?.onOrdered(order)
      completePurchase(preOrder, request, price.surplusIntegral)
      preOrder.order = { no: orderNo, request: requestText }
      return { orderNo }
    },
  }
}

export default preOrder
