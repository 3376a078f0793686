import { filled, flag, id, list, number, oneOf, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { serverPath } from '@/utils/server/serverPath'
import { orderLine } from './order'

/** The store where an order is picked up. */
const systemStore = record({}, { name: text, phone: text, address: text, detailedAddress: text, latitude: number, longitude: number, /** "09:00,21:00" */ dayTime: text })

export const shopOrder = record(
  {
    id,
    /** The order number. */
    orderId: filled,
    orderInfoList: list(orderLine),
    paid: or(flag, false),
    /** Only for paid orders: 0 to be sent or picked up, 1 sent, 2 received and ready for review, 3 completed. */
    status: or(number, 0),
    /** 0 none, 1 requested, 2 refunded; `getRefundStatus` handles all other values. */
    refundStatus: or(number, 0),
  },
  {
    /** The number shown to the user, if different. */
    orderNumber: filled,
    currency: text,
    createTime: text,
    /** The status as a display text, for the card and the heading of the details. */
    orderStatus: text,
    orderStatusMsg: text,
    statusPic: text,
    /** The promotion's name. */
    activityType: text,
    refundReason: text,
    /** 1 delivery, 2 pickup. */
    shippingType: number,
    /** Delivered by a courier or by the shop, or a product without delivery. */
    deliveryType: oneOf('express', 'send', 'fictitious'),
    /** Name of the courier company or of the person who delivers it; tracking number or that person's phone number. */
    deliveryName: text,
    deliveryId: text,
    verifyCode: text,
    systemStore,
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
export type ShopOrder = Read<typeof shopOrder>

/** The order lists: unpaid, to be sent, sent, to be reviewed, completed, refunds. */
export type ShopOrderKind = 0 | 1 | 2 | 3 | 4 | -3

const summary = record(
  {},
  {
    currency: text,
    orderCount: number,
    sumPrice: number,
    unPaidCount: number,
    unShippedCount: number,
    receivedCount: number,
    evaluatedCount: number,
    completeCount: number,
    refundCount: number,
  },
)

const logistics = record(
  {},
  {
    order: record({ info: list(record({}, { productImg: text, productName: text, price: number, payNum: number })) }, { currency: text, deliveryName: text, deliveryId: text }),
    /** The courier's tracking events. */
    express: record({ list: list(record({ status: text }, { time: text })) }),
  },
)

/** A purchased product that can be reviewed. */
const reviewLine = record({ productId: id }, { currency: text, sku: text, image: text, storeName: text, truePrice: number, cartNum: number })

export interface ReviewRequest {
  comment: string
  /** 1 to 5, or empty if not rated. */
  productScore: number | ''
  serviceScore: number | ''
  /** A list of URLs as JSON text, or empty. */
  pics: string
  productId: Id
  orderNo: string
  unique: number
  sku: string
}

const refundSummary = record({ orderInfoList: list(orderLine) }, { currency: text, totalNum: number, payPrice: number })

export interface RefundRequest {
  /** The selected reason. */
  text: string
  refund_reason_wap_explain: string
  /** URLs of the photos, joined by ",". */
  refund_reason_wap_img: string
  /** The order number. */
  uni: string
}

/** Returns the number of orders of each kind and the total amount. */
export const orderData = (signal?: AbortSignal) => backend.get('order/data', {}, { read: summary, signal })
export const getOrderList = (query: Paging & { type: ShopOrderKind }, signal?: AbortSignal) => backend.get('order/list', query, { read: page(shopOrder), signal })
/** Returns all fields of a shop order. `order.ts` reads the fields that all kinds of orders have. */
export const getOrderDetail = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/detail/${orderNo}`, {}, { read: shopOrder, signal })
/** Returns a QR code of the text as a picture. */
export const qrcodeApi = (code: { text: string; width: string; height: string }, signal?: AbortSignal) =>
  backend.post('qrcode/str2base64', code, { read: record({ code: filled }), signal, onLostResponse: 'readOnly' })

/** A deleted order must be missing from both the details and the list, because the server may also reject a request when it is busy. */
const findRemoved =
  ({ id, orderId, paid }: ShopOrder) =>
  () =>
  async () => {
    const hasPage = await getOrderDetail(orderId).then(
      () => true,
      failure => {
        if (!(failure instanceof RefusedError)) throw failure
        return false
      },
    )
    return !hasPage && (await loadAllRows(query => getOrderList({ ...query, type: paid ? 4 : 0 }))).every(order => order.id !== id) && SUCCESS
  }
/** Checks whether an order has the expected state after a lost response. */
const findChange = (orderNo: string, isDone: (order: ShopOrder) => boolean | undefined) => () => async () => isDone((await getOrderDetail(orderNo)).data) && SUCCESS

export const orderCancel = (order: ShopOrder) => backend.post('order/cancel', { id: order.id }, { onLostResponse: findRemoved(order) })
export const orderDel = (order: ShopOrder) => backend.post('order/del', { id: order.id }, { onLostResponse: findRemoved(order) })
/** Confirms that the user has received the order. */
export const orderTake = ({ id, orderId }: ShopOrder) => backend.post('order/take', { id }, { onLostResponse: findChange(orderId, ({ status }) => status > 1) })

export const express = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/express/${orderNo}`, {}, { read: logistics, signal })
export const orderProduct = (line: { orderId: number; uni: number }, signal?: AbortSignal) =>
  backend.post('order/product', line, { read: reviewLine, signal, onLostResponse: 'readOnly' })
export const orderComment = (review: ReviewRequest) =>
  backend.post('order/comment', review, {
    onLostResponse: findChange(review.orderNo, ({ orderInfoList }) => orderInfoList.some(({ attrId, isReviewed }) => Number(attrId) === review.unique && isReviewed)),
  })

/** Returns the amount and products that can be refunded. */
export const applyRefund = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/apply/refund/${orderNo}`, {}, { read: refundSummary, signal })
export const ordeRefundReason = (signal?: AbortSignal) => backend.get('order/refund/reason', {}, { read: list(filled), signal })
export const orderRefundVerify = (refund: RefundRequest) =>
  backend.post('order/refund', refund, { onLostResponse: findChange(refund.uni, ({ refundStatus }) => refundStatus === 1) })
