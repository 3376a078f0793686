import { filled, flag, id, list, number, oneOf, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { loadAllRows } from '@/utils/server/loadAllRows'
import { backend, SUCCESS } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { serverPath } from '@/utils/server/serverPath'
import { orderLine } from './order'

/** Where an order is picked up. */
const systemStore = record({}, { name: text, phone: text, address: text, detailedAddress: text, latitude: number, longitude: number, /** "09:00,21:00" */ dayTime: text })

export const shopOrder = record(
  {
    id,
    /** Its number. */
    orderId: filled,
    orderInfoList: list(orderLine),
    paid: or(flag, false),
    /** Once paid: 0 waits to be sent or picked up, 1 is on its way, 2 has arrived and can be reviewed, 3 is completed. */
    status: or(number, 0),
    /** 1 is asked for, 2 given; any other one was refused. */
    refundStatus: or(number, 0),
  },
  {
    /** The number that the user knows it by, where it is another one. */
    orderNumber: filled,
    currency: text,
    createTime: text,
    /** How it stands, in words: for a card, and for the head of its page. */
    orderStatus: text,
    orderStatusMsg: text,
    statusPic: text,
    /** The promotion in which it was bought, in words. */
    activityType: text,
    refundReason: text,
    /** 1 sent, 2 picked up. */
    shippingType: number,
    /** By a courier, by somebody from the shop, or nothing to be carried. */
    deliveryType: oneOf('express', 'send', 'fictitious'),
    /** The courier's company or the name of who brings it; the number of the parcel or the phone of who brings it. */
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
    /** What the buyer wrote. */
    mark: text,
    /** 0 are ordinary goods; those of type 1 are neither given back nor bought again. */
    type: number,
    combinationId: number,
    pinkId: id,
  },
)
export type ShopOrder = Read<typeof shopOrder>

/** The lists of orders: unpaid, to be sent, on their way, to be reviewed, completed; and those with a refund. */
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
    /** What happened on the way, as the courier tells it. */
    express: record({ list: list(record({ status: text }, { time: text })) }),
  },
)

/** A bought thing that can be reviewed. */
const reviewLine = record({ productId: id }, { currency: text, sku: text, image: text, storeName: text, truePrice: number, cartNum: number })

export interface ReviewRequest {
  comment: string
  /** 1 to 5, or empty where no star was chosen. */
  productScore: number | ''
  serviceScore: number | ''
  /** A list of addresses as its JSON text, or empty. */
  pics: string
  productId: Id
  orderNo: string
  unique: number
  sku: string
}

const refundSummary = record({ orderInfoList: list(orderLine) }, { currency: text, totalNum: number, payPrice: number })

export interface RefundRequest {
  /** The chosen reason. */
  text: string
  refund_reason_wap_explain: string
  /** Addresses of the proofs, joined by ",". */
  refund_reason_wap_img: string
  /** The order's number. */
  uni: string
}

/** How many orders the user has of each kind, and what they came to. */
export const orderData = (signal?: AbortSignal) => backend.get('order/data', {}, { read: summary, signal })
export const getOrderList = (query: Paging & { type: ShopOrderKind }, signal?: AbortSignal) => backend.get('order/list', query, { read: page(shopOrder), signal })
/** All that the shop knows of an order; `order.ts` reads of it what orders of any kind have. */
export const getOrderDetail = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/detail/${orderNo}`, {}, { read: shopOrder, signal })
/** A text as a picture with its QR code. */
export const qrcodeApi = (code: { text: string; width: string; height: string }, signal?: AbortSignal) =>
  backend.post('qrcode/str2base64', code, { read: record({ code: filled }), signal, onLostResponse: 'readOnly' })

/** A removed order has neither a page nor a row: a refusal alone may mean that the shop is busy. */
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
/** Whether an order has become what a request makes of it. */
const findChange = (orderNo: string, isDone: (order: ShopOrder) => boolean | undefined) => () => async () => isDone((await getOrderDetail(orderNo)).data) && SUCCESS

export const orderCancel = (order: ShopOrder) => backend.post('order/cancel', { id: order.id }, { onLostResponse: findRemoved(order) })
export const orderDel = (order: ShopOrder) => backend.post('order/del', { id: order.id }, { onLostResponse: findRemoved(order) })
/** The user has received it. */
export const orderTake = ({ id, orderId }: ShopOrder) => backend.post('order/take', { id }, { onLostResponse: findChange(orderId, ({ status }) => status > 1) })

export const express = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/express/${orderNo}`, {}, { read: logistics, signal })
export const orderProduct = (line: { orderId: number; uni: number }, signal?: AbortSignal) =>
  backend.post('order/product', line, { read: reviewLine, signal, onLostResponse: 'readOnly' })
export const orderComment = (review: ReviewRequest) =>
  backend.post('order/comment', review, {
    onLostResponse: findChange(review.orderNo, ({ orderInfoList }) => orderInfoList.some(({ attrId, isReviewed }) => Number(attrId) === review.unique && isReviewed)),
  })

/** What would be given back for an order. */
export const applyRefund = (orderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/apply/refund/${orderNo}`, {}, { read: refundSummary, signal })
export const ordeRefundReason = (signal?: AbortSignal) => backend.get('order/refund/reason', {}, { read: list(filled), signal })
export const orderRefundVerify = (refund: RefundRequest) =>
  backend.post('order/refund', refund, { onLostResponse: findChange(refund.uni, ({ refundStatus }) => refundStatus === 1) })
