import {
  roundToCents,
  SHOP_CURRENCY,
  createSampleProducts,
  getVariantName,
  findVariant,
  type ShopProduct,
} from './goods'
import { getPickUpStores } from './stores'
import { pickFields, MINIMAL_RECORD_IDS } from './terse'
import { translate, parseTranslations } from './texts'

/** A shop order as stored; `toShopOrderResponse` converts it for the app. */
export interface ShopOrder {
  id: number
  orderId: string
  uid: number
  paid: boolean
  /** Only for paid orders: 0 to be sent or picked up, 1 sent, 2 received and ready for review, 3 completed. */
  status: 0 | 1 | 2 | 3
  /** The parcel's tracking events, oldest first. */
  trackingEvents: { step: keyof typeof TRACKING_STEPS; time: number }[]
  /** Time of the next automatic tracking event. */
  movesAt?: number
  /** 0 none, 1 requested, 2 refunded, 3 rejected. */
  refundStatus: 0 | 1 | 2 | 3
  refundReason?: string
  /** 1 delivery, 2 pickup. */
  shippingType: 1 | 2
  storeId?: number
  realName: string
  userPhone: string
  userAddress: string
  proTotalPrice: number
  payPostage: number
  couponId: number
  couponPrice: number
  useIntegral: number
  deductionPrice: number
  payPrice: number
  currency: string
  payType: string
  /** "2027-01-31 09:05:00" */
  createTime: string
  /** The buyer's message to the shop. */
  mark?: string
  /** The id of the purchase group that the buyer has joined. */
  pinkId?: number
  combinationId?: number
  orderInfoList: ShopOrderLine[]
}

export interface ShopOrderLine {
  /** The name at the time of purchase. It is only used if the product no longer exists. */
  productName: string
  suk?: string
  image: string
  price: number
  payNum: number
  productId: number
  /** Id of the variant. */
  attrId: number
  /** Whether the buyer has reviewed the product. */
  isReply?: boolean
}

/** Tracking events, with the order status that each one sets. */
const TRACKING_STEPS = {
  packed: { status: 0, text: 'Your parcel is packed | تم تغليف طردك | 包裹已打包' },
  sent: { status: 1, text: 'Handed over to the courier | سُلّم إلى شركة الشحن | 已交给快递公司' },
  sorted: {
    status: 1,
    text: 'Left the sorting centre in Shah Alam | غادر مركز الفرز في شاه علم | 已离开莎阿南分拣中心',
  },
  near: { status: 1, text: 'Arrived in your city | وصل إلى مدينتك | 已到达你所在的城市' },
  carried: { status: 1, text: 'Out for delivery | خرج للتسليم | 正在派送' },
  delivered: { status: 1, text: 'Delivered. Enjoy! | تم التسليم، بالهناء! | 已送达，祝你喜欢！' },
  ready: { status: 0, text: 'Ready at the store | جاهز في المتجر | 已到店，可以取货' },
  collected: { status: 2, text: 'Picked up | تم الاستلام | 已取货' },
} as const
const STEPS_BY_SHIPPING_TYPE: Record<1 | 2, (keyof typeof TRACKING_STEPS)[]> = {
  1: ['packed', 'sent', 'sorted', 'near', 'carried', 'delivered'],
  2: ['packed', 'ready', 'collected'],
}

/** Time between two tracking events: a parcel arrives within two minutes. */
const TRACKING_INTERVAL_MS = 20_000

/** Adds the parcel's next tracking event; returns false if there is none. */
export function addTrackingEvent(order: ShopOrder, time = Date.now()) {
  const next = STEPS_BY_SHIPPING_TYPE[order.shippingType][order.trackingEvents.length]
  order.movesAt = undefined
  if (!next || !order.paid || [1, 2].includes(order.refundStatus)) return false
  order.trackingEvents.push({ step: next, time })
  order.status = TRACKING_STEPS[next].status
  order.movesAt = time + TRACKING_INTERVAL_MS
  return true
}

export function markAsPaid(order: ShopOrder, payType: string) {
  Object.assign(order, { paid: true, payType, movesAt: Date.now() + TRACKING_INTERVAL_MS })
}

/** Adds all tracking events that are due. */
export function addDueTrackingEvents(orders: readonly ShopOrder[]) {
  for (const order of orders)
    while (order.movesAt && order.movesAt <= Date.now() && addTrackingEvent(order, order.movesAt));
}

/** Display texts of the states for cards and headings, with the heading's picture. */
const STATES = {
  unpaid: ['hourglass-not-done', 'Awaiting payment | بانتظار الدفع | 待付款'],
  paid: ['package', 'Awaiting shipment | بانتظار الشحن | 待发货'],
  packed: ['package', 'Packed | تم التغليف | 已打包'],
  ready: ['convenience-store', 'Ready for pickup | جاهز للاستلام | 可取货'],
  moving: ['delivery-truck', 'On its way | في الطريق إليك | 运输中'],
  delivered: ['house-with-garden', 'Delivered | تم التسليم | 已送达'],
  review: ['star', 'Awaiting your review | بانتظار تقييمك | 待评价'],
  completed: ['check-mark-button', 'Completed | مكتمل | 已完成'],
  asked: ['magnifying-glass-tilted-left', 'Refund requested | طُلب الاسترداد | 退款申请中'],
  refunded: ['money-with-wings', 'Refunded | تم الاسترداد | 已退款'],
} as const

function getDisplayState({ paid, status, refundStatus, trackingEvents }: ShopOrder) {
  const lastStep = trackingEvents.at(-1)?.step
  if (refundStatus === 1) return STATES.asked
  if (refundStatus === 2) return STATES.refunded
  if (!paid) return STATES.unpaid
  if (status === 0) return lastStep === 'packed' || lastStep === 'ready' ? STATES[lastStep] : STATES.paid
  if (status === 1) return lastStep === 'delivered' ? STATES.delivered : STATES.moving
  return status === 2 ? STATES.review : STATES.completed
}

const PAYMENT_METHODS: Record<string, string> = {
  yue: 'Balance Pay | الدفع بالرصيد | 余额支付',
  weixin: 'WeChat Pay | وي تشات باي | 微信支付',
}
const GROUP_PURCHASE = parseTranslations('Group buy | شراء جماعي | 拼团')

export function toShopOrderLine(line: ShopOrderLine, goods: readonly ShopProduct[], language: string) {
  const product = goods.find(({ id }) => id === line.productId)
  const variant = product && findVariant(product, line.attrId)
  return {
    ...line,
    productName: product ? translate(product.name, language) : line.productName,
    suk: variant ? getVariantName(variant, language) : line.suk,
  }
}

/** Returns a shop order with all fields. */
export function toFullShopOrder(order: ShopOrder, goods: readonly ShopProduct[], language: string) {
  const {
    trackingEvents: _road,
    movesAt: _movesAt,
    storeId,
    payType,
    orderInfoList,
    shippingType,
    combinationId,
    ...rest
  } = order
  const [icon, title] = getDisplayState(order)
  const store = getPickUpStores(language, {}).find(({ id }) => id === storeId)
  const isSent = shippingType === 1 && order.status > 0
  return {
    ...rest,
    shippingType,
    payType,
    payTypeStr: order.paid ? translate(parseTranslations(PAYMENT_METHODS[payType] ?? payType), language) : '',
    orderStatus: translate(parseTranslations(title), language),
    orderStatusMsg: translate(parseTranslations(title), language),
    statusPic: `/pictures/person/${icon}.jpg`,
    activityType: combinationId ? translate(GROUP_PURCHASE, language) : '普通',
    combinationId,
    type: 0,
    totalNum: orderInfoList.reduce((sum, { payNum }) => sum + payNum, 0),
    orderInfoList: orderInfoList.map(line => toShopOrderLine(line, goods, language)),
    ...(isSent && { deliveryType: 'express', ...getParcel(order) }),
    ...(store && { systemStore: { ...store, dayTime: '10:00,22:00' }, verifyCode: getPickUpCode(order) }),
  }
}

const isMinimal = (order: ShopOrder) =>
  order.orderInfoList.some(({ productId }) => productId === MINIMAL_RECORD_IDS.product)
/** Returns the currency of an order, which is missing in minimal records. */
export const getOrderCurrency = (order: ShopOrder) => (isMinimal(order) ? undefined : order.currency)

export const toShopOrderResponse = (order: ShopOrder, goods: readonly ShopProduct[], language: string) =>
  isMinimal(order) ? pickFields(order, 'id', 'orderId', 'paid', 'status') : toFullShopOrder(order, goods, language)

/** Returns the courier and the tracking number. */
export const getParcel = ({ id }: ShopOrder) => ({
  deliveryName: ['Aramex', 'J&T Express', 'Pos Laju'][id % 3]!,
  deliveryId: String(39_418_820_170 + id * 7919),
})
const getPickUpCode = ({ id }: ShopOrder) => String(48_210_000 + id * 7351)

/** Returns the tracking events, newest first. */
export const toTrackingRows = ({ trackingEvents }: ShopOrder, language: string) =>
  trackingEvents
    .map(({ step, time }) => ({
      status: translate(parseTranslations(TRACKING_STEPS[step].text), language),
      time: formatTimestamp(time),
    }))
    .toReversed()

export const formatTimestamp = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ')

const HOUR = 3_600_000

/** Each row: state and number of tracking events | products with their quantity | hours ago | special cases */
const ROWS = `
unpaid 0 | 3*1 11*2 | 0.3 |
unpaid 0 | 28*1 | 5 | group
paid 0 | 1*1 2*1 | 9 |
paid 2 | 7*1 | 22 | pickup
paid 4 | 1*2 2*1 | 50 | coupon
paid 6 | 19*1 4*1 3*2 | 96 |
arrived 6 | 8*1 5*1 | 170 |
arrived 3 | 12*3 | 220 | pickup
completed 6 | 121*1 6*2 | 400 |
refund1 0 | 22*1 | 300 |
refund2 0 | 16*1 9*1 | 700 |
refund3 2 | 14*1 | 500 |`

/** This number also belongs to an order for a tour. */
const ORDER_NUMBER_IN_BOTH_LISTS = 'TS2026121908'

export function sampleShopOrders(): ShopOrder[] {
  const goods = createSampleProducts()
  const rows = ROWS.trim().split('\n')
  // many completed orders
  for (let index = 0; index < 24; index++)
    rows.push(`completed 6 | ${((index * 5) % 100) + 1}*1 | ${900 + index * 160} |`)
  const orders = rows.map((row, index): ShopOrder => {
    const [state = '', lines = '', hours, specialCase] = row.split('|').map(part => part.trim())
    const [kind = '', eventCount] = state.split(' ')
    const createdAt = Date.now() - Number(hours) * HOUR
    const isPickUp = specialCase === 'pickup'
    const id = 1001 + index
    const orderInfoList = lines.split(' ').map((pair): ShopOrderLine => {
      const [productId, payNum = 1] = pair.split('*').map(Number)
      const product = goods.find(({ id }) => id === productId)!
      const variant = product.variants[0]!
      return {
        productName: product.name.en,
        suk: getVariantName(variant, 'en'),
        image: variant.picture,
        price: variant.price,
        payNum,
        productId: product.id,
        attrId: variant.id,
        isReply: kind === 'completed',
      }
    })
    const proTotalPrice = roundToCents(orderInfoList.reduce((sum, { price, payNum }) => sum + price * payNum, 0))
    const [payPostage, couponPrice, deductionPrice] = [
      isPickUp || index === 2 ? 0 : 4.9,
      specialCase === 'coupon' ? 5 : 0,
      specialCase === 'coupon' ? 2.4 : 0,
    ]
    const trackingEvents = STEPS_BY_SHIPPING_TYPE[isPickUp ? 2 : 1]
      .slice(0, Number(eventCount))
      .map((step, eventIndex) => ({ step, time: createdAt + (eventIndex + 1) * Math.min(8, Number(hours) / 8) * HOUR }))
    return {
      id,
      orderId: index === 2 ? ORDER_NUMBER_IN_BOTH_LISTS : `TS202612${id}`,
      uid: 1,
      paid: kind !== 'unpaid',
      status:
        kind === 'completed'
          ? 3
          : kind === 'arrived'
            ? 2
            : trackingEvents.length
              ? TRACKING_STEPS[trackingEvents.at(-1)!.step].status
              : 0,
      trackingEvents,
      refundStatus: (Number(kind.slice(6)) || 0) as 0,
      refundReason: kind === 'refund3' ? 'The seal has been opened' : undefined,
      shippingType: isPickUp ? 2 : 1,
      storeId: isPickUp ? 1 : undefined,
      realName: 'Amina Rahman',
      userPhone: '+60123456789',
      userAddress: isPickUp ? '' : 'Kuala Lumpur Bukit Bintang 50450 18-3 Jalan Ampang',
      proTotalPrice,
      payPostage,
      couponId: couponPrice && 6,
      couponPrice,
      useIntegral: deductionPrice * 100,
      deductionPrice,
      payPrice: roundToCents(proTotalPrice + payPostage - couponPrice - deductionPrice),
      currency: SHOP_CURRENCY,
      payType: index % 4 === 3 ? 'weixin' : 'yue',
      createTime: formatTimestamp(createdAt),
      mark: specialCase === 'coupon' ? 'A gift: no invoice, please' : undefined,
      ...(specialCase === 'group' && { combinationId: 1, pinkId: 12 }),
      orderInfoList,
    }
  })
  return orders.sort((one, other) => other.createTime.localeCompare(one.createTime))
}
