import type { CheckoutChoices, PreOrderItem } from '../src/api/preOrder'
import { getBargainPromotion } from './bargains'
import { getUserCoupons } from './coupons'
import { getFlashSalePromotion } from './flashSales'
import { roundToCents, findProduct, checkStock, getVariantName, findVariant, type Variant } from './goods'
import { getGroupPromotion } from './groups'
import { refuse } from './protocol'
import type { ShopOrder } from './shopOrders'
import { translate } from './texts'
import type { World } from './world'

/** A flash sale, group purchase or bargain, with its price and rules for buyers. */
export interface Promotion {
  /** The promotion's ids in the format of the checkout. */
  ids: Partial<Record<'seckillId' | 'combinationId' | 'bargainId', number>>
  price: (variant: Variant) => number
  /**
   * Throws if the promotion has ended or its rules do not allow the purchase. Called when the checkout is opened and
   * again when the order is placed.
   */
  check: (count: number) => void
  /** Called after the order was created. */
  onOrdered: (order: ShopOrder) => void
}

interface Line {
  productId: number
  variantId: number
  count: number
  /** Id of the cart line that is being bought, if the purchase comes from the cart. */
  cartId?: number
  promotion?: Promotion
}

export interface PreOrder {
  uid: number
  lines: Line[]
  /**
   * The order created from this pre-order. Repeating the same request returns it again; a different request is
   * rejected.
   */
  order?: { no: string; request: string }
}

/**
 * Number of a pre-order that always exists, so that the checkout can be opened directly. Once ordered, the pre-order is
 * created again.
 */
export const SAMPLE_PRE_ORDER_NO = 'sample'
export const SAMPLE_ITEMS: PreOrderItem[] = [
  { productId: 1, attrValueId: 1001, productNum: 1 },
  { productId: 2, attrValueId: 2001, productNum: 1 },
]

/** Returns the lines of a purchase; rejects the request if a product is not available. */
export function createLines(world: World, uid: number, items: PreOrderItem[]): Line[] {
  const { goods, cart, shopOrders } = world
  const createLine = (productId: number, variantId: number, quantity: number): Line => ({
    productId,
    ...checkStock(findProduct(goods, productId), variantId, quantity),
  })
  return items.flatMap(item => {
    if ('productId' in item) {
      const promotion =
        getFlashSalePromotion(world, uid, item) ??
        getGroupPromotion(world, uid, item) ??
        getBargainPromotion(world, uid, item)
      promotion?.check(item.productNum)
      // promotions omit the variant if the product has no options
      return {
        ...createLine(item.productId, item.attrValueId || (promotion ? item.productId : 0), item.productNum),
        promotion,
      }
    }
    if ('shoppingCartId' in item) {
      const { id, productId, variantId, count } =
        cart.find(line => line.id === item.shoppingCartId && line.uid === uid) ??
        refuse('This is no longer in your cart')
      return { ...createLine(productId, variantId, count), cartId: id }
    }
    const previousOrder =
      shopOrders.find(({ orderId, uid: owner }) => orderId === item.orderNo && owner === uid) ??
      refuse('You have no order with this number')
    return previousOrder.orderInfoList.map(({ productId, attrId, payNum }) => createLine(productId, attrId, payNum))
  })
}

/** Returns the lines in the buyer's language with current prices. */
export const toOrderLines = ({ goods }: World, { lines }: PreOrder, language: string) =>
  lines.map(({ productId, variantId, count, promotion }) => {
    const product = findProduct(goods, productId)
    const variant = findVariant(product, variantId)!
    return {
      productName: translate(product.name, language),
      suk: getVariantName(variant, language),
      image: variant.picture,
      price: promotion?.price(variant) ?? variant.price,
      payNum: count,
      productId,
      attrId: variantId,
    }
  })

const getProductTotal = (world: World, preOrder: PreOrder) =>
  roundToCents(toOrderLines(world, preOrder, 'en').reduce((sum, { price, payNum }) => sum + price * payNum, 0))

/** Returns the buyer's coupons that are valid for the amount. */
export function getUsableCoupons(world: World, preOrder: PreOrder) {
  // coupons cannot be combined with promotions
  if (preOrder.lines.some(({ promotion }) => promotion)) return []
  const total = getProductTotal(world, preOrder)
  return getUserCoupons(world, preOrder.uid).filter(
    ({ minPrice = 0, validStr }) => minPrice <= total && validStr === 'usable',
  )
}

const POINTS_PER_UNIT = 100
/** Orders of this amount or more are shipped free of charge. */
const FREE_SHIPPING_FROM = 150
/** Shipping costs, by the position of the address in the user's list. */
const SHIPPING_COSTS = [4.9, 12.5, 9]

export const findAddress = ({ addresses }: World, uid: number, addressId: unknown) =>
  addresses.find(address => address.uid === uid && address.id === Number(addressId))

export function calculatePrice(
  world: World,
  preOrder: PreOrder,
  { addressId, couponId, useIntegral, shippingType }: CheckoutChoices,
) {
  const proTotalFee = getProductTotal(world, preOrder)
  const coupon = couponId
    ? (getUsableCoupons(world, preOrder).find(({ id }) => id === couponId) ??
      refuse('This coupon cannot be used for this order'))
    : undefined
  const couponFee = coupon?.money ?? 0
  const points = world.person(preOrder.uid)?.record.integral ?? 0
  const usedIntegral = useIntegral ? Math.min(points, Math.floor((proTotalFee - couponFee) * POINTS_PER_UNIT)) : 0
  const deductionPrice = usedIntegral / POINTS_PER_UNIT
  const address = findAddress(world, preOrder.uid, addressId)
  const freightFee =
    shippingType === 2 || !address || proTotalFee >= FREE_SHIPPING_FROM
      ? 0
      : SHIPPING_COSTS[(address.id - 1) % SHIPPING_COSTS.length]!
  return {
    proTotalFee,
    couponFee,
    deductionPrice,
    freightFee,
    payFee: roundToCents(proTotalFee - couponFee - deductionPrice + freightFee),
    useIntegral,
    usedIntegral,
    surplusIntegral: points - usedIntegral,
  }
}
