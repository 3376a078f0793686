import { record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'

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
      bargainId?: number
      bargainUserId?: number
    }
  | { shoppingCartId: number }
  | { orderNo: string }

/** Asks the shop for a pre-order: its prices, and the number under which the checkout finds it. */
export const createPreOrder = (preOrderType: PreOrderType, orderDetails: PreOrderItem[]) =>
  request.post('order/pre/order', { preOrderType, orderDetails }, { read: record({ preOrderNo: text }) })
