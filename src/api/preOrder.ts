import { flag, id, list, number, withDefault, record, text, type Id, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'
import { couponSchema } from './coupon'
import { orderLineSchema, type OrderLine } from './order'
import { getOrderList } from './shopOrder'

// A pre-order is what the buyer is about to order: it is created from products, and becomes an order at the checkout.

/**
 * What a pre-order is created from: one product ("buyNow", or "video" for products that cannot be added to the cart),
 * cart lines, or an earlier order.
 */
export type PreOrderType = 'buyNow' | 'video' | 'shoppingCart' | 'again'

/** What to order: a product, a cart line, or the products of an earlier order. */
export type PreOrderItem =
  | {
      productId: number
      /** The chosen variant. */
      attrValueId: number
      productNum: number
      seckillId?: number
      combinationId?: number
      /** For a group buy: the group to join. Without it, a new group is started. */
      pinkId?: number
      bargainId?: number
      bargainUserId?: number
    }
  | { shoppingCartId: number }
  | { orderNo: string }

/** Creates a pre-order and returns the number with which the checkout loads it. */
export const createPreOrder = (preOrderType: PreOrderType, orderDetails: PreOrderItem[]) =>
  backend.post(
    'order/pre/order',
    { preOrderType, orderDetails },
    { schema: record({ preOrderNo: text }), onLostResponse: 'repeatable' },
  )

const priceFields = {
  payFee: number,
  /** Total before discounts. */
  proTotalFee: withDefault(number, 0),
  couponFee: withDefault(number, 0),
  /** Discount for the user's points. */
  deductionPrice: withDefault(number, 0),
  freightFee: withDefault(number, 0),
}
const priceBreakdownSchema = record(priceFields, {
  /** Whether the buyer pays a part with points. */
  useIntegral: flag,
  /** The points that the user has left after this order. */
  surplusIntegral: number,
})
export type PriceBreakdown = Infer<typeof priceBreakdownSchema>

const preOrderSchema = record(
  {
    orderInfoVo: record(
      { ...priceFields, orderDetailList: list(orderLineSchema) },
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
    /** Whether the products can be picked up at a store. The server sends the text "true". */
    storeSelfMention: (value: unknown) => value === 'true',
  },
)
export type PreOrder = Infer<typeof preOrderSchema>

/** The buyer's choices at the checkout that affect the price. */
export interface CheckoutChoices {
  /** 0 means that none is selected, also for `couponId`. */
  addressId: Id
  couponId: Id
  /** Whether to pay a part with points. */
  useIntegral: boolean
  /** 1 delivery, 2 pickup. */
  shippingType: 1 | 2
}

export interface PlaceOrderRequest extends CheckoutChoices {
  preOrderNo: string
  payType: string
  payChannel: string
  /** The buyer's message to the shop. */
  mark: string
  /** For pickup: name and phone of the person who comes, and the store. */
  realName: string
  phone: string
  storeId: Id
}

/** Returns a pre-order with its products and prices. */
export const loadPreOrderApi = (preOrderNo: string, signal?: AbortSignal) =>
  backend.get(serverPath`order/load/pre/${preOrderNo}`, {}, { schema: preOrderSchema, signal })
/** Returns the price for the buyer's choices. Changes nothing. */
export const postOrderComputed = (choices: CheckoutChoices & { preOrderNo: string }, signal?: AbortSignal) =>
  backend.post('order/computed/price', choices, { schema: priceBreakdownSchema, signal, onLostResponse: 'readOnly' })
/** Returns the user's coupons that are valid for a pre-order. */
export const getCouponsOrderPrice = (preOrderNo: string, signal?: AbortSignal) =>
  backend.get(serverPath`coupons/order/${preOrderNo}`, {}, { schema: list(couponSchema), signal })
const describeLines = (lines: OrderLine[]) =>
  JSON.stringify(lines.map(({ productId, attrId, count }) => `${productId} ${attrId} ${count}`).sort())

/**
 * Turns a pre-order into an order, which is not paid yet. If the response is lost, the order is recognised by its
 * products and its total.
 */
export const orderCreate = (order: PlaceOrderRequest, lines: OrderLine[], total: number) =>
  backend.post('order/create', order, {
    schema: record({ orderNo: text }),
    onLostResponse: findNewRow(
      async () => (await getOrderList({ type: 0, page: 1, limit: 20 })).data.list,
      ({ orderInfoList, payPrice }) => payPrice === total && describeLines(orderInfoList) === describeLines(lines),
      ({ orderId }) => ({ code: 200, data: { orderNo: orderId } }),
    ),
  })
