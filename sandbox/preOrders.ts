import type { CouponRecord } from '../src/api/coupon'
import type { PreOrderChoice, PreOrderItem } from '../src/api/preOrder'
import { drawing } from './drawings'
import type { ShopOrder } from './orders'
import { refuse } from './protocol'
import { say, texts } from './texts'
import type { Person } from './people'
import type { Address } from './addresses'

export interface PreOrder {
  uid: number
  lines: ShopOrder['orderInfoList']
  /** What was made of it: the same again gives the same order, anything else none. */
  order?: { no: string; request: string }
}

export const CURRENCY = 'USD'

/** The pre-order that the Profile menu opens; it begins anew when it was ordered. */
export const SAMPLE = 'sample'
export const SAMPLE_ITEMS: PreOrderItem[] = [
  { productId: 1, attrValueId: 1, productNum: 1 },
  { productId: 2, attrValueId: 2, productNum: 1 },
]

/** Price | drawing | name */
const GOODS = [
  ['24.9', 'goods/dates-mixed', 'Stuffed Medjool dates, gift box | تمر مجدول محشو، علبة هدايا | 椰枣礼盒', 'Pistachio, 18 pieces | فستق، 18 حبة | 开心果，18颗'],
  ['38', 'goods/prayer-mat-green', 'Velvet prayer mat with padding | سجادة صلاة مخملية مبطنة | 加厚丝绒礼拜毯', 'Emerald | أخضر زمردي | 祖母绿'],
] as const

/** What is to be bought, in the buyer's language. */
export function linesOf(items: PreOrderItem[], language: string): PreOrder['lines'] {
  return items.map((item, index) => {
    const { productId = index + 1, attrValueId = productId, productNum = 1 } = 'productId' in item ? item : {}
    const [price, picture, name, options] = GOODS[(productId - 1) % GOODS.length]!
    return { productName: say(texts(name), language), suk: say(texts(options), language), image: drawing(picture), price: Number(price), payNum: productNum, productId, attrId: attrValueId }
  })
}

/** Amount off, from which sum | what for | days | name */
const COUPONS = [
  [5, 30, 1, 0, 'Welcome back | أهلاً بعودتك | 欢迎回来'],
  [12, 60, 2, 0, 'A gift for Eid | هدية العيد | 开斋节礼券'],
  [3.5, 0, 3, 7, 'For those with a sweet tooth | لمحبّي الحلويات | 甜食爱好者专享'],
  [30, 200, 1, 0, 'For the whole family | للعائلة كلها | 全家优惠'],
] as const

const coupons = (language: string) =>
  COUPONS.map(([money, minPrice, useType, day, name], index): CouponRecord & { money: string } => ({
    id: index + 1,
    name: say(texts(name), language),
    money: String(money),
    minPrice: String(minPrice),
    currency: CURRENCY,
    useType,
    day,
    ...(!day && { useStartTimeStr: '2026-12-01', useEndTimeStr: '2027-12-31' }),
  }))

const cents = (amount: number) => Math.round(amount * 100) / 100
export const goodsTotal = ({ lines }: PreOrder) => cents(lines.reduce((sum, { price, payNum }) => sum + price * payNum, 0))
export const usableCoupons = (preOrder: PreOrder, language: string) => coupons(language).filter(({ minPrice }) => Number(minPrice) <= goodsTotal(preOrder))

const POINTS_PER_UNIT = 100
/** From this sum on it is sent for nothing. */
const FREE_FROM = 150

/** By the address, whose number tells how far away it is. */
const freightTo = (address?: Address) => (address ? [4.9, 12.5, 9][(address.id - 1) % 3]! : 0)

export function priceOf(preOrder: PreOrder, { couponId, useIntegral, shippingType }: Omit<PreOrderChoice, 'addressId'>, address: Address | undefined, { record }: Person) {
  const proTotalFee = goodsTotal(preOrder)
  const coupon = couponId ? (usableCoupons(preOrder, 'en').find(({ id }) => id === couponId) ?? refuse('This coupon cannot be used for this order')) : undefined
  const couponFee = Math.min(Number(coupon?.money ?? 0), proTotalFee)
  const points = record.integral ?? 0
  const usedIntegral = useIntegral ? Math.min(points, Math.floor((proTotalFee - couponFee) * POINTS_PER_UNIT)) : 0
  const deductionPrice = usedIntegral / POINTS_PER_UNIT
  const freightFee = shippingType === 2 || proTotalFee >= FREE_FROM ? 0 : freightTo(address)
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
