import type { PreOrderChoice, PreOrderItem } from '../src/api/preOrder'
import { inBargain } from './bargains'
import { couponsOf } from './coupons'
import { inFlashSale } from './flashSales'
import { cents, goodsOf, pick, variantName, variantOf, type Variant } from './goods'
import { inGroup } from './groups'
import { refuse } from './protocol'
import type { ShopOrder } from './shopOrders'
import { say } from './texts'
import type { World } from './world'

/** A promotion with its rules for buyers. */
export interface Promotion {
  /** The promotion's ids in the format of the checkout. */
  ids: Partial<Record<'seckillId' | 'combinationId' | 'bargainId', number>>
  price: (variant: Variant) => number
  /** Rejects the purchase if it is too late or violates the promotion's rules. Called when the checkout is opened and again when the order is placed. */
  check: (count: number) => void
  /** Called after the order was created. */
  take: (order: ShopOrder) => void
}

interface Line {
  productId: number
  variantId: number
  count: number
  /** Id of the cart line from which it was created. */
  cartId?: number
  promotion?: Promotion
}

export interface PreOrder {
  uid: number
  lines: Line[]
  /** The order created from it. The same request returns the same order again; a different request is rejected. */
  order?: { no: string; request: string }
}

/** Id of a pre-order that always exists, for opening the checkout directly. It is reset after it has been ordered. */
export const SAMPLE = 'sample'
export const SAMPLE_ITEMS: PreOrderItem[] = [
  { productId: 1, attrValueId: 1001, productNum: 1 },
  { productId: 2, attrValueId: 2001, productNum: 1 },
]

/** Returns the lines of a purchase; rejects the request if a product is not available. */
export function linesFor(world: World, uid: number, items: PreOrderItem[]): Line[] {
  const { goods, cart, shopOrders } = world
  const line = (productId: number, unique: number, wanted: number): Line => ({ productId, ...pick(goodsOf(goods, productId), unique, wanted) })
  return items.flatMap(item => {
    if ('productId' in item) {
      const promotion = inFlashSale(world, uid, item) ?? inGroup(world, uid, item) ?? inBargain(world, uid, item)
      promotion?.check(item.productNum)
      // promotions omit the variant if the product has no options
      return { ...line(item.productId, item.attrValueId || (promotion ? item.productId : 0), item.productNum), promotion }
    }
    if ('shoppingCartId' in item) {
      const { id, productId, variantId, count } = cart.find(one => one.id === item.shoppingCartId && one.uid === uid) ?? refuse('This is no longer in your cart')
      return { ...line(productId, variantId, count), cartId: id }
    }
    const former = shopOrders.find(({ orderId, uid: owner }) => orderId === item.orderNo && owner === uid) ?? refuse('You have no order with this number')
    return former.orderInfoList.map(({ productId, attrId, payNum }) => line(productId, attrId, payNum))
  })
}

/** Returns the lines in the buyer's language with current prices. */
export const showLines = ({ goods }: World, { lines }: PreOrder, language: string) =>
  lines.map(({ productId, variantId, count, promotion }) => {
    const of = goodsOf(goods, productId)
    const variant = variantOf(of, variantId)!
    return {
      productName: say(of.name, language),
      suk: variantName(variant, language),
      image: variant.picture,
      price: promotion?.price(variant) ?? variant.price,
      payNum: count,
      productId,
      attrId: variantId,
    }
  })

const goodsTotal = (world: World, preOrder: PreOrder) => cents(showLines(world, preOrder, 'en').reduce((sum, { price, payNum }) => sum + price * payNum, 0))

/** Returns the buyer's coupons that are valid for the amount. */
export function usableCoupons(world: World, preOrder: PreOrder) {
  // coupons cannot be combined with promotions
  if (preOrder.lines.some(({ promotion }) => promotion)) return []
  const total = goodsTotal(world, preOrder)
  return couponsOf(world, preOrder.uid).filter(({ minPrice = 0, validStr }) => minPrice <= total && validStr === 'usable')
}

const POINTS_PER_UNIT = 100
/** Orders of this amount or more are shipped free of charge. */
const FREE_FROM = 150
/** Shipping costs, by the position of the address in the user's list. */
const FREIGHTS = [4.9, 12.5, 9]

export const addressOf = ({ addresses }: World, uid: number, addressId: unknown) => addresses.find(address => address.uid === uid && address.id === Number(addressId))

export function priceOf(world: World, preOrder: PreOrder, { addressId, couponId, useIntegral, shippingType }: PreOrderChoice) {
  const proTotalFee = goodsTotal(world, preOrder)
  const coupon = couponId ? (usableCoupons(world, preOrder).find(({ id }) => id === couponId) ?? refuse('This coupon cannot be used for this order')) : undefined
  const couponFee = coupon?.money ?? 0
  const points = world.person(preOrder.uid)?.record.integral ?? 0
  const usedIntegral = useIntegral ? Math.min(points, Math.floor((proTotalFee - couponFee) * POINTS_PER_UNIT)) : 0
  const deductionPrice = usedIntegral / POINTS_PER_UNIT
  const address = addressOf(world, preOrder.uid, addressId)
  const freightFee = shippingType === 2 || !address || proTotalFee >= FREE_FROM ? 0 : FREIGHTS[(address.id - 1) % FREIGHTS.length]!
  return {
    proTotalFee,
    couponFee,
    deductionPrice,
    freightFee,
    payFee: cents(proTotalFee - couponFee - deductionPrice + freightFee),
    useIntegral,
    usedIntegral,
    surplusIntegral: points - usedIntegral,
  }
}
