import type { Json } from '@/config/stored'
import { either, flag, id, list, number, record, text, type Id, type Infer, type Schema } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { readWith } from '@/utils/server/serverCall'
import { parseRecord } from '@/utils/storage/cache'

/** The app's logo, which the server sends for products without a picture. */
const PLACEHOLDER_PICTURE = '/static/logo.png'

/** Reads picture URLs: the server sends one, a list, or an object with URLs as values. */
const pictureUrlsSchema: Schema<string[]> = value =>
  (typeof value === 'string' ? [value] : Object.values(value ?? {}))
    .flatMap(address => text(address)?.trim() || [])
    .filter(address => address !== PLACEHOLDER_PICTURE)
    .map(address => (/^(https?:\/\/|@?\/)/.test(address) ? address : `/${address}`))

const travellerCountFields = {
  adultCount: number,
  adults: number,
  adult: number,
  childCount: number,
  children: number,
  child: number,
  participants: number,
  quantity: number,
}
const pictureFields = { image: pictureUrlsSchema, images: pictureUrlsSchema }

const bookingDetailsSchema = record(
  {},
  { ...pictureFields, ...travellerCountFields, productId: id, productName: text, departureDate: text },
)
/** The booked tour. Some services send it as JSON text. */
const bookingPayloadSchema: Schema<Infer<typeof bookingDetailsSchema>> = value =>
  parseRecord(value as Json<Infer<typeof bookingDetailsSchema>>, bookingDetailsSchema)

/** How many people travel. */
export interface TravellerCounts {
  adults: number
  children: number
}

/**
 * Returns the numbers of adults and children, for which services use different field names. If there is only a total,
 * all travellers are counted as adults.
 */
export function getTravellerCounts(
  counts: Partial<Record<keyof typeof travellerCountFields, number>> = {},
): TravellerCounts {
  const adults = counts.adultCount ?? counts.adults ?? counts.adult ?? 0
  const children = counts.childCount ?? counts.children ?? counts.child ?? 0
  return adults || children
    ? { adults, children }
    : { adults: counts.participants || counts.quantity || 0, children: 0 }
}

const serverLineSchema = record(
  {},
  {
    ...pictureFields,
    productName: text,
    storeName: text,
    suk: text,
    price: number,
    num: number,
    payNum: number,
    cartNum: number,
    quantity: number,
    participants: number,
    productPayload: bookingPayloadSchema,
    productId: id,
    attrId: id,
    isReply: flag,
  },
)

/** One product of an order, or the booked tour. */
export interface OrderLine {
  name: string
  /** The chosen variant. */
  options?: string
  price?: number
  picture?: string
  count: number
  /** Only set for bookings. */
  party?: TravellerCounts
  /** Departure date. */
  day?: string
  productId?: Id
  attrId?: Id
  /** Whether the buyer has reviewed it. */
  isReviewed?: boolean
}

/** Reads one product of a shop order or pre-order, which have different field names. */
export const orderLineSchema: Schema<OrderLine> = value => {
  const serverLine = serverLineSchema(value)
  if (!serverLine) return undefined
  const { productPayload: booked } = serverLine
  return {
    name: serverLine.productName || serverLine.storeName || '',
    options: serverLine.suk,
    price: serverLine.price,
    picture: [serverLine.image, serverLine.images, booked?.images, booked?.image].flatMap(found => found ?? [])[0],
    count:
      [serverLine.num, serverLine.payNum, serverLine.cartNum, serverLine.quantity, serverLine.participants].find(
        Boolean,
      ) ?? 1,
    productId: serverLine.productId,
    attrId: serverLine.attrId,
    isReviewed: serverLine.isReply,
  }
}

/** The status of an order of any service. "other" is an unknown status. */
export type OrderState = 'pending' | 'paid' | 'completed' | 'cancelled' | 'other'

const STATE_BY_STATUS: Record<string, OrderState> = {
  CREATED: 'pending',
  PENDING: 'pending',
  PAID: 'paid',
  PAID_SUCCESS: 'paid',
  COMPLETED: 'completed',
  FINISHED: 'completed',
  CANCELLED: 'cancelled',
  CANCELED: 'cancelled',
}

const serverOrderSchema = record(
  {},
  {
    ...pictureFields,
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
    productPayload: bookingPayloadSchema,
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
    combinationId: id,
    /** The products. Only shop orders have this list. */
    orderInfoList: (value: unknown) => (Array.isArray(value) ? list(orderLineSchema)(value) : undefined),
  },
)

/**
 * Derives an `OrderState`; `status` is the server's own status. A paid order is never "pending", even if the server has
 * not updated its status yet.
 */
function readState({ orderStatus, status, order_status, paymentStatus, paid }: Infer<typeof serverOrderSchema>) {
  const statusCode = (orderStatus || status || order_status || '').trim().toUpperCase()
  const isPaid = paid === true || paymentStatus?.toUpperCase() === 'PAID'
  const stateOfStatus = STATE_BY_STATUS[statusCode]
  // the status of shop orders is a text for display, so `paid` decides
  const state: OrderState =
    isPaid && stateOfStatus === 'pending'
      ? 'paid'
      : (stateOfStatus ?? (paid === undefined ? 'other' : paid ? 'paid' : 'pending'))
  return { state, status: statusCode, isPaid: isPaid || state === 'paid' || state === 'completed' }
}

/** Reads an order of any service. The response may lack the order's id; then `requestedId` is used. */
function readOrder(value: unknown, requestedId?: Id) {
  const serverOrder = serverOrderSchema(value)
  const orderId = serverOrder?.orderId ?? serverOrder?.id ?? requestedId
  if (!serverOrder || orderId === undefined) return undefined
  const productType = serverOrder.productType || serverOrder.type || ''
  const { productPayload: booked } = serverOrder
  return {
    orderId,
    /** The number shown to the user. */
    orderNumber: serverOrder.orderNumber || String(orderId),
    ...readState(serverOrder),
    /** For example "TRAVEL", "RETAIL" or "INFO_SERVICE". */
    productType: (typeof productType === 'string' ? productType : productType.name).toUpperCase(),
    productName: serverOrder.productName || booked?.productName || '',
    productId: serverOrder.productId ?? booked?.productId,
    pictures: [booked?.images, booked?.image, serverOrder.images, serverOrder.image].find(found => found?.length) ?? [],
    party: getTravellerCounts(booked),
    quantity: booked?.participants || booked?.quantity,
    departureDate: booked?.departureDate,
    /** Undefined if unknown, which is different from a price of 0. */
    amount: serverOrder.totalAmount ?? serverOrder.payPrice,
    currency: serverOrder.currency?.trim() ?? '',
    paymentMethod: serverOrder.paymentMethod || serverOrder.payType || '',
    createdAt: serverOrder.createdAt || serverOrder.createTime,
    paidAt: serverOrder.paidAt,
    updatedAt: serverOrder.updatedAt,
    /** Id of the group, if the product was bought by several users together. */
    pinkId: serverOrder.pinkId || undefined,
    /** Id of the group buy that the group belongs to. */
    combinationId: serverOrder.combinationId || undefined,
    /** The products. Only shop orders have this list; they are recognised by `paid`. */
    lines: serverOrder.orderInfoList ?? (serverOrder.paid === undefined ? undefined : []),
  }
}
export const orderSchema = (value: unknown) => readOrder(value)
/** An order of a tour, a service or the shop. `ShopOrder` has all fields of a shop order. */
export type Order = Infer<typeof orderSchema>

const orderListSchema: Schema<Order[]> = value =>
  list(orderSchema)(Array.isArray(value) ? value : (value as { data?: unknown } | null)?.data)

/** If a response has one of these fields but no `data`, it is the order itself. */
const ORDER_FIELDS = ['orderId', 'id', 'orderNumber', 'orderStatus', 'totalAmount', 'payPrice']

/** Reads a response with one order, which may lack the envelope `{ code, data }`. */
async function readSingleOrder(requestedId: Id, request: Promise<{ data: unknown }>) {
  const { data, ...rest } = await request
  return {
    data: readWith(
      value => readOrder(value, requestedId),
      data ?? (ORDER_FIELDS.some(name => name in rest) ? rest : undefined),
    ),
  }
}

/** Creates an order of a tour or service. Not used by the app. @public */
export const createOrder = (body: object) =>
  backend.post('orders/create', body, { noAuth: true, onLostResponse: 'unknown' })
/** Returns the user's orders of tours and services. `getOrderList` returns those of the shop. */
export const getMyOrders = (query: { productType?: string; status?: string }, signal?: AbortSignal) =>
  backend.get('orders/my', query, { schema: orderListSchema, signal })
/** Returns an order of a tour or service, not one of the shop. */
export const getOrder = (orderId: Id, signal?: AbortSignal) =>
  readSingleOrder(orderId, backend.get(serverPath`orders/${orderId}`, {}, { noAuth: true, signal }))
/** Returns an order of any kind, also one of the shop. */
export const getAnyOrder = (orderId: Id, signal?: AbortSignal) =>
  readSingleOrder(orderId, backend.get(serverPath`order/detail/${orderId}`, {}, { signal }))
/** Sets the status of an order of a tour or service. Not used by the app. @public */
export const updateOrderStatus = (orderId: Id, status: string) =>
  backend.put(serverPath`orders/${orderId}/status`, {}, { params: { status }, onLostResponse: 'repeatable' })
/** Reports the result of a payment for an order of a tour or service. Not used by the app. @public */
export const updatePaymentStatus = (orderId: Id, paymentStatus: string, transactionId: string) =>
  backend.put(
    serverPath`orders/${orderId}/payment-status`,
    {},
    { params: { paymentStatus, transactionId }, onLostResponse: 'repeatable' },
  )
/** Cancels an order of a tour or service, not one of the shop. */
export const cancelTourBooking = (orderId: Id, reason: string) =>
  backend.put(
    serverPath`orders/tour-booking/${orderId}/cancel`,
    {},
    {
      params: { reason },
      onLostResponse: () => async () => (await getOrder(orderId)).data.state === 'cancelled' && SUCCESS,
    },
  )

/** How an existing order will be paid. */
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
const paymentSchema = record(
  {},
  { paymentUrl: text, transactionId: text, orderNumber: text, qrCode: text, paymentParams: record({}) },
)

/**
 * Prepares the payment of an existing order of a tour or service, with any method. Returns what the user needs to pay,
 * such as a URL or a QR code. Does not create an order.
 */
export const unifiedPaymentOrder = (body: UnifiedOrderRequest, signal?: AbortSignal) =>
  backend.post('orders/payment/unified-order', body, { schema: paymentSchema, signal, onLostResponse: 'repeatable' })
/** Returns a token for PayPal's own payment form. */
export const getPayPalClientToken = (query: { currency?: string; region?: string }) =>
  backend.get('orders/payment/paypal/client-token', query, { schema: record({}, { clientToken: text }) })
/** Collects a payment that the user has approved at PayPal. */
export const capturePayPalOrder = (body: { internalOrderId: Id; paypalOrderId: string }) =>
  backend.post('orders/payment/paypal/capture', body, { onLostResponse: 'tracked' })
/** Lets the server ask PayPal whether an order is paid. @public */
export const reconcilePayment = (orderId: Id, paypalOrderId: string) =>
  backend.post('orders/payment/reconcile', {}, { params: { orderId, paypalOrderId }, onLostResponse: 'repeatable' })

/** How a payment in the shop continues. */
export const shopPaymentSchema = record(
  {
    /**
     * "yue" if paid from the balance, "weixin" if WeChat has to be opened, "weixinh5" if the payment is completed
     * later.
     */
    payType: text,
  },
  { jsConfig: record({}) },
)
/** Pays a shop order, with any method: `payType` selects it. */
export const wechatOrderPay = (body: { orderNo: string; payType: string; payChannel?: string; scene?: number }) =>
  backend.post('order/pay', body, { schema: shopPaymentSchema, onLostResponse: 'tracked' })
