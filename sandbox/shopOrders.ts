import { cents, CURRENCY, sampleGoods, variantName, variantOf, type Goods } from './goods'
import { pickUpStores } from './stores'
import { only, TERSE } from './terse'
import { say, texts } from './texts'

/** A shop order as stored; `showShopOrder` converts it for the app. */
export interface ShopOrder {
  id: number
  orderId: string
  uid: number
  paid: boolean
  /** Only for paid orders: 0 to be sent or picked up, 1 sent, 2 received and ready for review, 3 completed. */
  status: 0 | 1 | 2 | 3
  /** The parcel's tracking events, oldest first. */
  road: { step: keyof typeof STEPS; time: number }[]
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
  /** The buyer's message. */
  mark?: string
  /** Ids of the purchase group and its promotion. */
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
  /** Whether the buyer has reviewed it. */
  isReply?: boolean
}

/** Tracking events, with the order status that each one sets. */
const STEPS = {
  packed: { status: 0, says: 'Your parcel is packed | تم تغليف طردك | 包裹已打包' },
  sent: { status: 1, says: 'Handed over to the courier | سُلّم إلى شركة الشحن | 已交给快递公司' },
  sorted: { status: 1, says: 'Left the sorting centre in Shah Alam | غادر مركز الفرز في شاه علم | 已离开莎阿南分拣中心' },
  near: { status: 1, says: 'Arrived in your city | وصل إلى مدينتك | 已到达你所在的城市' },
  carried: { status: 1, says: 'Out for delivery | خرج للتسليم | 正在派送' },
  delivered: { status: 1, says: 'Delivered. Enjoy! | تم التسليم، بالهناء! | 已送达，祝你喜欢！' },
  ready: { status: 0, says: 'Ready at the store | جاهز في المتجر | 已到店，可以取货' },
  collected: { status: 2, says: 'Picked up | تم الاستلام | 已取货' },
} as const
const ROADS: Record<1 | 2, (keyof typeof STEPS)[]> = {
  1: ['packed', 'sent', 'sorted', 'near', 'carried', 'delivered'],
  2: ['packed', 'ready', 'collected'],
}

/** Milliseconds between two tracking events: a parcel arrives within two minutes. */
const PACE = 20_000

/** Adds the parcel's next tracking event; returns false if there is none. */
export function moveOn(order: ShopOrder, time = Date.now()) {
  const next = ROADS[order.shippingType][order.road.length]
  order.movesAt = undefined
  if (!next || !order.paid || [1, 2].includes(order.refundStatus)) return false
  order.road.push({ step: next, time })
  order.status = STEPS[next].status
  order.movesAt = time + PACE
  return true
}

export function pay(order: ShopOrder, payType: string) {
  Object.assign(order, { paid: true, payType, movesAt: Date.now() + PACE })
}

/** Adds all tracking events that are due. */
export function catchUp(orders: readonly ShopOrder[]) {
  for (const order of orders) while (order.movesAt && order.movesAt <= Date.now() && moveOn(order, order.movesAt));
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

function stateOf({ paid, status, refundStatus, road }: ShopOrder) {
  const last = road.at(-1)?.step
  if (refundStatus === 1) return STATES.asked
  if (refundStatus === 2) return STATES.refunded
  if (!paid) return STATES.unpaid
  if (status === 0) return last === 'packed' || last === 'ready' ? STATES[last] : STATES.paid
  if (status === 1) return last === 'delivered' ? STATES.delivered : STATES.moving
  return status === 2 ? STATES.review : STATES.completed
}

const METHODS: Record<string, string> = { yue: 'Balance Pay | الدفع بالرصيد | 余额支付', weixin: 'WeChat Pay | وي تشات باي | 微信支付' }
const GROUP = texts('Group buy | شراء جماعي | 拼团')

export function showLine(line: ShopOrderLine, goods: readonly Goods[], language: string) {
  const of = goods.find(({ id }) => id === line.productId)
  const variant = of && variantOf(of, line.attrId)
  return { ...line, productName: of ? say(of.name, language) : line.productName, suk: variant ? variantName(variant, language) : line.suk }
}

/** Returns a shop order with all fields. */
export function wholeShopOrder(order: ShopOrder, goods: readonly Goods[], language: string) {
  const { road: _road, movesAt: _movesAt, storeId, payType, orderInfoList, shippingType, combinationId, ...rest } = order
  const [picture, words] = stateOf(order)
  const store = pickUpStores(language, {}).find(({ id }) => id === storeId)
  const isSent = shippingType === 1 && order.status > 0
  return {
    ...rest,
    shippingType,
    payType,
    payTypeStr: order.paid ? say(texts(METHODS[payType] ?? payType), language) : '',
    orderStatus: say(texts(words), language),
    orderStatusMsg: say(texts(words), language),
    statusPic: `/pictures/person/${picture}.jpg`,
    activityType: combinationId ? say(GROUP, language) : '普通',
    combinationId,
    type: 0,
    totalNum: orderInfoList.reduce((sum, { payNum }) => sum + payNum, 0),
    orderInfoList: orderInfoList.map(line => showLine(line, goods, language)),
    ...(isSent && { deliveryType: 'express', ...parcelOf(order) }),
    ...(store && { systemStore: { ...store, dayTime: '10:00,22:00' }, verifyCode: verifyCodeOf(order) }),
  }
}

const isTerse = (order: ShopOrder) => order.orderInfoList.some(({ productId }) => productId === TERSE.product)
/** Returns the currency; some records omit it. */
export const currencyOf = (order: ShopOrder) => (isTerse(order) ? undefined : order.currency)

export const showShopOrder = (order: ShopOrder, goods: readonly Goods[], language: string) =>
  isTerse(order) ? only(order, 'id', 'orderId', 'paid', 'status') : wholeShopOrder(order, goods, language)

/** Returns the courier and the tracking number. */
export const parcelOf = ({ id }: ShopOrder) => ({ deliveryName: ['Aramex', 'J&T Express', 'Pos Laju'][id % 3]!, deliveryId: String(39_418_820_170 + id * 7919) })
const verifyCodeOf = ({ id }: ShopOrder) => String(48_210_000 + id * 7351)

/** Returns the tracking events, newest first. */
export const traceOf = ({ road }: ShopOrder, language: string) =>
  road.map(({ step, time }) => ({ status: say(texts(STEPS[step].says), language), time: wallClock(time) })).toReversed()

export const wallClock = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ')

const HOUR = 3_600_000

/** state and number of tracking events | products with their quantity | hours ago | special cases */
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

/** This order number also exists in the travel orders. */
const KNOWN = 'TS2026121908'

export function sampleShopOrders(): ShopOrder[] {
  const goods = sampleGoods()
  const rows = ROWS.trim().split('\n')
  // many completed orders
  for (let index = 0; index < 24; index++) rows.push(`completed 6 | ${((index * 5) % 100) + 1}*1 | ${900 + index * 160} |`)
  const orders = rows.map((row, index): ShopOrder => {
    const [state = '', lines = '', hours, more] = row.split('|').map(part => part.trim())
    const [kind = '', moved] = state.split(' ')
    const createdAt = Date.now() - Number(hours) * HOUR
    const isPickUp = more === 'pickup'
    const id = 1001 + index
    const orderInfoList = lines.split(' ').map((pair): ShopOrderLine => {
      const [productId, payNum = 1] = pair.split('*').map(Number)
      const of = goods.find(one => one.id === productId)!
      const variant = of.variants[0]!
      return {
        productName: of.name.en,
        suk: variantName(variant, 'en'),
        image: variant.picture,
        price: variant.price,
        payNum,
        productId: of.id,
        attrId: variant.id,
        isReply: kind === 'completed',
      }
    })
    const proTotalPrice = cents(orderInfoList.reduce((sum, { price, payNum }) => sum + price * payNum, 0))
    const [payPostage, couponPrice, deductionPrice] = [isPickUp || index === 2 ? 0 : 4.9, more === 'coupon' ? 5 : 0, more === 'coupon' ? 2.4 : 0]
    const road = ROADS[isPickUp ? 2 : 1].slice(0, Number(moved)).map((step, at) => ({ step, time: createdAt + (at + 1) * Math.min(8, Number(hours) / 8) * HOUR }))
    return {
      id,
      orderId: index === 2 ? KNOWN : `TS202612${id}`,
      uid: 1,
      paid: kind !== 'unpaid',
      status: kind === 'completed' ? 3 : kind === 'arrived' ? 2 : road.length ? STEPS[road.at(-1)!.step].status : 0,
      road,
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
      payPrice: cents(proTotalPrice + payPostage - couponPrice - deductionPrice),
      currency: CURRENCY,
      payType: index % 4 === 3 ? 'weixin' : 'yue',
      createTime: wallClock(createdAt),
      mark: more === 'coupon' ? 'A gift: no invoice, please' : undefined,
      ...(more === 'group' && { combinationId: 1, pinkId: 12 }),
      orderInfoList,
    }
  })
  return orders.sort((one, other) => other.createTime.localeCompare(one.createTime))
}
