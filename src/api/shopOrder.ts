import {
  nonBlankText,
  flag,
  id,
  list,
  number,
  oneOf,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
} from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { serverPath } from '@/utils/server/serverPath'
import { orderLineSchema } from './order'

/** The store where an order is picked up. */
const pickUpStoreSchema = record(
  {},
  {
    name: text,
    phone: text,
    address: text,
    detailedAddress: text,
    latitude: number,
    longitude: number,
    /** Opening hours, for example "09:00,21:00". */
    dayTime: text,
  },
)

export const shopOrderSchema = record(
  {
    id,
    /** The order number for requests. Users see `orderNumber`, if there is one. */
    orderId: nonBlankText,
    orderInfoList: list(orderLineSchema),
    paid: withDefault(flag, false),
    /** Only for paid orders: 0 to be sent or picked up, 1 sent, 2 received and ready for review, 3 completed. */
    status: withDefault(number, 0),
    /** 0 none, 1 requested, 2 refunded; `getRefundStatus` handles all other values. */
    refundStatus: withDefault(number, 0),
  },
  {
    /** The number shown to the user, if different. */
    orderNumber: nonBlankText,
    currency: text,
    createTime: text,
    /** The status as a text for display. */
    orderStatus: text,
    /** The status as a text for the heading of the order's page. */
    orderStatusMsg: text,
    statusPic: text,
    /** The kind of order as a text for display, for example the kind of promotion. */
    activityType: text,
    refundReason: text,
    /** 1 delivery, 2 pickup. */
    shippingType: number,
    /** By a courier ("express") or by the shop ("send"). "fictitious" products are not delivered. */
    deliveryType: oneOf('express', 'send', 'fictitious'),
    /**
     * Who delivers the order: a courier company with its tracking number, or a person of the shop with their phone
     * number.
     */
    deliveryName: text,
    deliveryId: text,
    verifyCode: text,
    systemStore: pickUpStoreSchema,
    realName: text,
    userPhone: text,
    userAddress: text,
    totalNum: number,
    proTotalPrice: number,
    payPostage: number,
    couponId: id,
    couponPrice: number,
    useIntegral: number,
    deductionPrice: number,
    payPrice: number,
    payTypeStr: text,
    /** The buyer's message. */
    mark: text,
    /** 0 for ordinary products. Those of type 1 cannot be returned or ordered again. */
    type: number,
    combinationId: number,
    pinkId: id,
  },
)
export type ShopOrder = Infer<typeof shopOrderSchema>

/** Selects which orders to list: 0 unpaid, 1 to be sent, 2 sent, 3 to be reviewed, 4 completed, -3 refunds. */
export type ShopOrderFilter = 0 | 1 | 2 | 3 | 4 | -3

const orderCountsSchema = record(
  {},
  {
    currency: text,
    orderCount: number,
    sumPrice: number,
    unPaidCount: number,
    unShippedCount: number,
    /** Orders that the user has yet to receive. */
    receivedCount: number,
    /** Orders that the user has yet to review. */
    evaluatedCount: number,
    completeCount: number,
    refundCount: number,
  },
)

const trackingSchema = record(
  {},
  {
    order: record(
      { info: list(record({}, { productImg: text, productName: text, price: number, payNum: number })) },
      { currency: text, deliveryName: text, deliveryId: text },
    ),
    /** Where the parcel has been. */
    express: record({ list: list(record({ status: text }, { time: text })) }),
  },
)

/** A product of an order, as shown in the review form. */
const reviewableProductSchema = record(
  { productId: id },
  { currency: text, sku: text, image: text, storeName: text, truePrice: number, cartNum: number },
)

/** A review of an ordered product. */
export interface ProductReviewRequest {
  comment: string
  /** 1 to 5, or empty if not rated. */
  productScore: number | ''
  serviceScore: number | ''
  /** A list of URLs as JSON text, or empty. */
  pics: string
  productId: Id
  orderNo: string
  /** Identifies the reviewed variant: the `attrId` of its order line. */
  unique: number
  sku: string
}

const refundSummarySchema = record(
  { orderInfoList: list(orderLineSchema) },
  { currency: text, totalNum: number, payPrice: number },
)

/** What the user enters to get a refund. The field names are the server's. */
export interface RefundRequest {
  /** The selected reason. */
  text: string
  refund_reason_wap_explain: string
  /** URLs of the photos, joined by ",". */
  refund_reason_wap_img: string
  /** The order number. */
  uni: string
}

/** Returns how many orders the user has in each list, and what they have spent. */
export const orderData = (signal?: AbortSignal) => backend.get('order/data', {}, { schema: orderCountsSchema, signal })
/** Returns the user's orders of the shop. `getMyOrders` returns those of tours and services. */
export const getOrderList = (query: Paging & { type: ShopOrderFilter }, signal?: AbortSignal) =>
  backend.get('order/list', query, { schema: page(shopOrderSchema), signal })
/** Returns a shop order with all its fields. `getAnyOrder` returns only those that orders of all kinds have. */
export const getOrderDetail = (orderNo: string, signal?: AbortSignal) =>
  backend.get(serverPath`order/detail/${orderNo}`, {}, { schema: shopOrderSchema, signal })
/** Returns a picture of a QR code that contains the text. */
export const qrcodeApi = (code: { text: string; width: string; height: string }, signal?: AbortSignal) =>
  backend.post('qrcode/str2base64', code, {
    schema: record({ code: nonBlankText }),
    signal,
    onLostResponse: 'readOnly',
  })

/**
 * For a lost response: checks whether the order is gone. It must be missing from the list too, because a busy server
 * also refuses to return existing orders.
 */
const findDeletion =
  ({ id, orderId, paid }: ShopOrder) =>
  () =>
  async () => {
    const isStillAvailable = await getOrderDetail(orderId).then(
      () => true,
      error => {
        if (!(error instanceof RefusedError)) throw error
        return false
      },
    )
    return (
      !isStillAvailable &&
      (await loadAllRows(query => getOrderList({ ...query, type: paid ? 4 : 0 }))).every(order => order.id !== id) &&
      SUCCESS
    )
  }
/** For a lost response: checks whether the order has changed as expected. */
const findChange = (orderNo: string, isDone: (order: ShopOrder) => boolean | undefined) => () => async () =>
  isDone((await getOrderDetail(orderNo)).data) && SUCCESS

/** Cancels an unpaid order. */
export const orderCancel = (order: ShopOrder) =>
  backend.post('order/cancel', { id: order.id }, { onLostResponse: findDeletion(order) })
/** Removes a completed order from the user's lists. */
export const orderDel = (order: ShopOrder) =>
  backend.post('order/del', { id: order.id }, { onLostResponse: findDeletion(order) })
/** Confirms that the user has received the order. */
export const orderTake = ({ id, orderId }: ShopOrder) =>
  backend.post('order/take', { id }, { onLostResponse: findChange(orderId, ({ status }) => status > 1) })

/** Returns the products, the courier and the tracking history of an order's parcel. */
export const express = (orderNo: string, signal?: AbortSignal) =>
  backend.get(serverPath`order/express/${orderNo}`, {}, { schema: trackingSchema, signal })
/**
 * Returns a product of an order, for reviewing it. `orderId` is the `id` of the order, not its number; `uni` is the
 * `attrId` of the order line.
 */
export const orderProduct = (line: { orderId: number; uni: number }, signal?: AbortSignal) =>
  backend.post('order/product', line, { schema: reviewableProductSchema, signal, onLostResponse: 'readOnly' })
/** Reviews a product of an order. */
export const orderComment = (review: ProductReviewRequest) =>
  backend.post('order/comment', review, {
    onLostResponse: findChange(review.orderNo, ({ orderInfoList }) =>
      orderInfoList.some(({ attrId, isReviewed }) => Number(attrId) === review.unique && isReviewed),
    ),
  })

/** Returns what can be refunded of an order. Does not request the refund. */
export const applyRefund = (orderNo: string, signal?: AbortSignal) =>
  backend.get(serverPath`order/apply/refund/${orderNo}`, {}, { schema: refundSummarySchema, signal })
/** Returns the reasons that the user can choose from when requesting a refund. */
export const ordeRefundReason = (signal?: AbortSignal) =>
  backend.get('order/refund/reason', {}, { schema: list(nonBlankText), signal })
/** Requests a refund. */
export const orderRefundVerify = (refund: RefundRequest) =>
  backend.post('order/refund', refund, {
    onLostResponse: findChange(refund.uni, ({ refundStatus }) => refundStatus === 1),
  })
