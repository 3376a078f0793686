import { flag, id, list, number, or, record, text, type Id, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { coupon } from './coupon'
import { orderLine } from './order'

export type PreOrderType = 'buyNow' | 'video' | 'shoppingCart' | 'again'

/** A product, a cart line or a previous order. */
export type PreOrderItem =
  | {
      productId: number
      /** The chosen variant. */
      attrValueId: number
      productNum: number
      seckillId?: number
      combinationId?: number
      /** The group to join; if not set, a new group is started. */
      pinkId?: number
      bargainId?: number
      bargainUserId?: number
    }
  | { shoppingCartId: number }
  | { orderNo: string }

/** Creates a pre-order and returns the number with which the checkout loads it. */
export const createPreOrder = (preOrderType: PreOrderType, orderDetails: PreOrderItem[]) =>
  backend.post('order/pre/order', { preOrderType, orderDetails }, { read: record({ preOrderNo: text }), onLostResponse: 'repeatable' })

const priced = {
  payFee: number,
  /** Total before discounts. */
  proTotalFee: or(number, 0),
  couponFee: or(number, 0),
  /** Discount for the user's points. */
  deductionPrice: or(number, 0),
  freightFee: or(number, 0),
}
const price = record(priced, {
  /** Whether points are used. */
  useIntegral: flag,
  /** The user's remaining points. */
  surplusIntegral: number,
})
export type PriceBreakdown = Read<typeof price>

const preOrder = record(
  {
    orderInfoVo: record(
      { ...priced, orderDetailList: list(orderLine) },
      {
        currency: text,
        /** Id of the shipping address. */
        addressId: id,
        userIntegral: number,
        userBalance: number,
        /** Ids of the promotion, if any. */
        bargainId: number,
        combinationId: number,
        seckillId: number,
      },
    ),
  },
  {
    /** Whether the user can pay from their balance, or with WeChat. */
    yuePayStatus: flag,
    payWeixinOpen: flag,
    /** Whether it can be picked up at a store. The server sends the text "true". */
    storeSelfMention: (value: unknown) => value === 'true',
  },
)
export type PreOrder = Read<typeof preOrder>

/** The buyer's choices that affect the price. */
export interface PreOrderChoice {
  /** 0 for none, also for the coupon. */
  addressId: Id
  couponId: Id
  /** Whether points are used. */
  useIntegral: boolean
  /** 1 delivery, 2 pickup. */
  shippingType: 1 | 2
}

export interface OrderRequest extends PreOrderChoice {
  preOrderNo: string
  payType: string
  payChannel: string
  /** The buyer's message to the shop. */
  mark: string
  /** Name and phone of the person who picks it up, and the store. */
  realName: string
  phone: string
  storeId: Id
}

export const loadPreOrderApi = (preOrderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/load/pre/${preOrderNo}`, {}, { read: preOrder, signal })
export const postOrderComputed = (choice: PreOrderChoice & { preOrderNo: string }, signal?: AbortSignal) =>
  backend.post('order/computed/price', choice, { read: price, signal, onLostResponse: 'readOnly' })
/** Returns the user's coupons that are valid for a pre-order. */
export const getCouponsOrderPrice = (preOrderNo: string, signal?: AbortSignal) => backend.get(serverPath`coupons/order/${preOrderNo}`, {}, { read: list(coupon), signal })
export const orderCreate = (order: OrderRequest) => backend.post('order/create', order, { read: record({ orderNo: text }), onLostResponse: 'tracked' })
