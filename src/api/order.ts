import type { Json } from '@/config/stored'
import { either, flag, id, list, number, record, text, type Id, type Read, type Reader } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { readWith } from '@/utils/server/serverCall'
import { parseRecord } from '@/utils/storage/cache'

/** Some records use the app's logo as a placeholder picture. */
const NO_PICTURE = '/static/logo.png'

/** Accepts one URL, a list of URLs, or an object with URLs as values. */
const pictures: Reader<string[]> = value =>
  (typeof value === 'string' ? [value] : Object.values(value ?? {}))
    .flatMap(address => text(address)?.trim() || [])
    .filter(address => address !== NO_PICTURE)
    .map(address => (/^(https?:\/\/|@?\/)/.test(address) ? address : `/${address}`))

const travellers = {
  adultCount: number,
  adults: number,
  adult: number,
  childCount: number,
  children: number,
  child: number,
  participants: number,
  quantity: number,
}
const looks = { image: pictures, images: pictures }

const details = record({}, { ...looks, ...travellers, productId: id, productName: text, departureDate: text })
/** Booking details, as an object or as JSON text. */
const payload: Reader<Read<typeof details>> = value => parseRecord(value as Json<Read<typeof details>>, details)

/** The number of travellers. */
export interface Party {
  adults: number
  children: number
}

/** If the record only has a total, all travellers are counted as adults. */
export function getParty(counts: Partial<Record<keyof typeof travellers, number>> = {}): Party {
  const adults = counts.adultCount ?? counts.adults ?? counts.adult ?? 0
  const children = counts.childCount ?? counts.children ?? counts.child ?? 0
  return adults || children ? { adults, children } : { adults: counts.participants || counts.quantity || 0, children: 0 }
}

const sentLine = record(
  {},
  {
    ...looks,
    productName: text,
    storeName: text,
    suk: text,
    price: number,
    num: number,
    payNum: number,
    cartNum: number,
    quantity: number,
    participants: number,
    productPayload: payload,
    productId: id,
    attrId: id,
    isReply: flag,
  },
)

/** A purchased product or a booked tour. */
export interface OrderLine {
  name: string
  /** The chosen variant. */
  options?: string
  price?: number
  picture?: string
  count: number
  /** Only set for bookings. */
  party?: Party
  day?: string
  productId?: Id
  attrId?: Id
  /** Whether the buyer has reviewed it. */
  isReviewed?: boolean
}

/** Reads a line of a shop order or pre-order; their field names differ. */
export const orderLine: Reader<OrderLine> = value => {
  const line = sentLine(value)
  if (!line) return undefined
  const { productPayload: booked } = line
  return {
    name: line.productName || line.storeName || '',
    options: line.suk,
    price: line.price,
    picture: [line.image, line.images, booked?.images, booked?.image].flatMap(found => found ?? [])[0],
    count: [line.num, line.payNum, line.cartNum, line.quantity, line.participants].find(Boolean) ?? 1,
    productId: line.productId,
    attrId: line.attrId,
    isReviewed: line.isReply,
  }
}

export type OrderState = 'pending' | 'paid' | 'completed' | 'cancelled' | 'other'

const STATES: Record<string, OrderState> = {
  CREATED: 'pending',
  PENDING: 'pending',
  PAID: 'paid',
  PAID_SUCCESS: 'paid',
  COMPLETED: 'completed',
  FINISHED: 'completed',
  CANCELLED: 'cancelled',
  CANCELED: 'cancelled',
}

const sentOrder = record(
  {},
  {
    ...looks,
    orderId: id,
    id,
    orderNumber: text,
    orderStatus: text,
    status: text,
    order_status: text,
    paymentStatus: text,
    paid: flag,
    productType: either(text, record({ name: text })),
    type: either(text, record({ name: text })),
    productName: text,
    productId: id,
    productPayload: payload,
    totalAmount: number,
    payPrice: number,
    currency: text,
    paymentMethod: text,
    payType: text,
    createdAt: text,
    createTime: text,
    paidAt: text,
    updatedAt: text,
    pinkId: id,
    /** Only shop orders have lines. */
    orderInfoList: (value: unknown) => (Array.isArray(value) ? list(orderLine)(value) : undefined),
  },
)

/** Reads the order's state. A paid order is never "pending", even if its status has not been updated yet. */
function readState({ orderStatus, status, order_status, paymentStatus, paid }: Read<typeof sentOrder>) {
  const word = (orderStatus || status || order_status || '').trim().toUpperCase()
  const isPaid = paid === true || paymentStatus?.toUpperCase() === 'PAID'
  const named = STATES[word]
  // shop orders have a display text as status, so their state is derived from `paid`
  const state: OrderState = isPaid && named === 'pending' ? 'paid' : (named ?? (paid === undefined ? 'other' : paid ? 'paid' : 'pending'))
  return { state, status: word, isPaid: isPaid || state === 'paid' || state === 'completed' }
}

/** Reads an order of any service. Responses for a single order may omit its id, so `asked` is the requested id. */
function readOrder(value: unknown, asked?: Id) {
  const sent = sentOrder(value)
  const orderId = sent?.orderId ?? sent?.id ?? asked
  if (!sent || orderId === undefined) return undefined
  const kind = sent.productType || sent.type || ''
  const { productPayload: booked } = sent
  return {
    orderId,
    /** The number shown to the user. */
    orderNumber: sent.orderNumber || String(orderId),
    ...readState(sent),
    /** For example "TRAVEL", "RETAIL" or "INFO_SERVICE". */
    productType: (typeof kind === 'string' ? kind : kind.name).toUpperCase(),
    productName: sent.productName || booked?.productName || '',
    productId: sent.productId ?? booked?.productId,
    pictures: [booked?.images, booked?.image, sent.images, sent.image].find(found => found?.length) ?? [],
    party: getParty(booked),
    quantity: booked?.participants || booked?.quantity,
    departureDate: booked?.departureDate,
    /** Undefined if unknown, which is different from a price of 0. */
    amount: sent.totalAmount ?? sent.payPrice,
    currency: sent.currency?.trim() ?? '',
    paymentMethod: sent.paymentMethod || sent.payType || '',
    createdAt: sent.createdAt || sent.createTime,
    paidAt: sent.paidAt,
    updatedAt: sent.updatedAt,
    /** Id of the purchase group. */
    pinkId: sent.pinkId || undefined,
    /** Only shop orders have lines, and only they have `paid`. */
    lines: sent.orderInfoList ?? (sent.paid === undefined ? undefined : []),
  }
}
export const order = (value: unknown) => readOrder(value)
export type Order = Read<typeof order>

const orders: Reader<Order[]> = value => list(order)(Array.isArray(value) ? value : (value as { data?: unknown } | null)?.data)

/** Fields that distinguish an order from an envelope without data. */
const TELLING = ['orderId', 'id', 'orderNumber', 'orderStatus', 'totalAmount', 'payPrice']

/** Some responses contain the order itself instead of an envelope. The requested id is used if the order has none. */
async function one(asked: Id, reply: Promise<{ data: unknown }>) {
  const { data, ...rest } = await reply
  return { data: readWith(value => readOrder(value, asked), data ?? (TELLING.some(name => name in rest) ? rest : undefined)) }
}

/** @public */
export const createOrder = (body: object) => backend.post('orders/create', body, { noAuth: true, onLostResponse: 'unknown' })
export const getMyOrders = (query: { productType?: string; status?: string }, signal?: AbortSignal) => backend.get('orders/my', query, { read: orders, signal })
export const getOrder = (orderId: Id, signal?: AbortSignal) => one(orderId, backend.get(serverPath`orders/${orderId}`, {}, { noAuth: true, signal }))
/** Returns a shop order or an order of the order service. */
export const getAnyOrder = (orderId: Id, signal?: AbortSignal) => one(orderId, backend.get(serverPath`order/detail/${orderId}`, {}, { signal }))
/** @public */
export const updateOrderStatus = (orderId: Id, status: string) => backend.put(serverPath`orders/${orderId}/status`, {}, { params: { status }, onLostResponse: 'repeatable' })
/** @public */
export const updatePaymentStatus = (orderId: Id, paymentStatus: string, transactionId: string) =>
  backend.put(serverPath`orders/${orderId}/payment-status`, {}, { params: { paymentStatus, transactionId }, onLostResponse: 'repeatable' })
/** Cancels any kind of order, not only bookings. */
export const cancelTourBooking = (orderId: Id, reason: string) =>
  backend.put(
    serverPath`orders/tour-booking/${orderId}/cancel`,
    {},
    { params: { reason }, onLostResponse: () => async () => (await getOrder(orderId)).data.state === 'cancelled' && SUCCESS },
  )

export interface UnifiedOrderRequest {
  orderId: Id
  paymentMethod: string
  currency: string
  amount: number
  description: string
  returnUrl: string | null
  cancelUrl: string | null
  openid?: string
  clientIp?: string
  /** The buyer's message to the seller. */
  remark?: string
}
const payment = record({}, { paymentUrl: text, transactionId: text, orderNumber: text, qrCode: text, paymentParams: record({}) })

export const unifiedPaymentOrder = (body: UnifiedOrderRequest, signal?: AbortSignal) =>
  backend.post('orders/payment/unified-order', body, { read: payment, signal, onLostResponse: 'repeatable' })
export const getPayPalClientToken = (query: { currency?: string; region?: string }) =>
  backend.get('orders/payment/paypal/client-token', query, { read: record({}, { clientToken: text }) })
export const capturePayPalOrder = (body: { internalOrderId: Id; paypalOrderId: string }) => backend.post('orders/payment/paypal/capture', body, { onLostResponse: 'tracked' })
/** @public */
export const reconcilePayment = (orderId: Id, paypalOrderId: string) =>
  backend.post('orders/payment/reconcile', {}, { params: { orderId, paypalOrderId }, onLostResponse: 'repeatable' })

/** The server's response when a shop payment is started. */
export const shopPayment = record(
  {
    /** "yue" if paid from the balance, "weixin" if WeChat has to be opened, "weixinh5" if the payment is completed later. */
    payType: text,
  },
  { jsConfig: record({}) },
)
/** Pays an order of the shop. */
export const wechatOrderPay = (body: { orderNo: string; payType: string; payChannel?: string; scene?: number }) =>
  backend.post('order/pay', body, { read: shopPayment, onLostResponse: 'tracked' })
