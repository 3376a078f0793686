import { flag, id, list, number, or, record, text, type Id, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { coupon } from './coupon'
import { orderLine } from './order'

export type PreOrderType = 'buyNow' | 'video' | 'shoppingCart' | 'again'

/** What is to be ordered: a product, a line of the cart or a past order. */
export type PreOrderItem =
  | {
      productId: number
      /** The chosen variant. */
      attrValueId: number
      productNum: number
      seckillId?: number
      combinationId?: number
      /** The group that the buyer joins; without one they start their own. */
      pinkId?: number
      bargainId?: number
      bargainUserId?: number
    }
  | { shoppingCartId: number }
  | { orderNo: string }

/** Asks the shop for a pre-order: its prices, and the number under which the checkout finds it. */
export const createPreOrder = (preOrderType: PreOrderType, orderDetails: PreOrderItem[]) =>
  backend.post('order/pre/order', { preOrderType, orderDetails }, { read: record({ preOrderNo: text }), onLostResponse: 'repeatable' })

const priced = {
  payFee: number,
  /** Before anything is taken off. */
  proTotalFee: or(number, 0),
  couponFee: or(number, 0),
  /** For the user's points. */
  deductionPrice: or(number, 0),
  freightFee: or(number, 0),
}
const price = record(priced, {
  /** Points are used. */
  useIntegral: flag,
  /** The points that the user has left. */
  surplusIntegral: number,
})
export type PriceBreakdown = Read<typeof price>

const preOrder = record(
  {
    orderInfoVo: record(
      { ...priced, orderDetailList: list(orderLine) },
      {
        currency: text,
        /** Where it would be sent to. */
        addressId: id,
        userIntegral: number,
        userBalance: number,
        /** The promotion in which it is bought. */
        bargainId: number,
        combinationId: number,
        seckillId: number,
      },
    ),
  },
  {
    /** The user's balance can pay; so can WeChat. */
    yuePayStatus: flag,
    payWeixinOpen: flag,
    /** It can be picked up at a store; only the text "true" says so. */
    storeSelfMention: (value: unknown) => value === 'true',
  },
)
export type PreOrder = Read<typeof preOrder>

/** What a buyer chooses, as far as it changes the price. */
export interface PreOrderChoice {
  /** 0 for none; so with the coupon. */
  addressId: Id
  couponId: Id
  /** Points are used. */
  useIntegral: boolean
  /** 1 sent, 2 picked up. */
  shippingType: 1 | 2
}

export interface OrderRequest extends PreOrderChoice {
  preOrderNo: string
  payType: string
  payChannel: string
  /** What the buyer wants the shop to know. */
  mark: string
  /** Who picks it up, and where. */
  realName: string
  phone: string
  storeId: Id
}

export const loadPreOrderApi = (preOrderNo: string, signal?: AbortSignal) => backend.get(serverPath`order/load/pre/${preOrderNo}`, {}, { read: preOrder, signal })
export const postOrderComputed = (choice: PreOrderChoice & { preOrderNo: string }, signal?: AbortSignal) =>
  backend.post('order/computed/price', choice, { read: price, signal, onLostResponse: 'readOnly' })
/** The user's coupons that hold for a pre-order. */
export const getCouponsOrderPrice = (preOrderNo: string, signal?: AbortSignal) => backend.get(serverPath`coupons/order/${preOrderNo}`, {}, { read: list(coupon), signal })
export const orderCreate = (order: OrderRequest) => backend.post('order/create', order, { read: record({ orderNo: text }), onLostResponse: 'tracked' })
