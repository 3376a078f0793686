import type { SeckillStatus } from '../src/api/seckill'
import type { PreOrderItem } from '../src/api/preOrder'
import { cents, goodsOf, promotionsOf, type Goods, type Variant } from './goods'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import { texts } from './texts'
import type { World } from './world'

const HOUR = 3_600_000
/** Number of time slots per day, each with its own sales. */
const PARTS = 3
const LENGTH = 24 / PARTS

const STATUS_NAMES = ['Ended | انتهى | 已结束', 'Up next | التالي | 即将开始', 'On now | جارٍ الآن | 抢购中'].map(texts)
const clock = (hour: number) => `${String(hour).padStart(2, '0')}:00`

const midnight = () => new Date().setHours(0, 0, 0, 0)

/** Returns today's time slots with their current status. */
export function daySlots() {
  const now = Date.now()
  return Array.from({ length: PARTS }, (_, part) => {
    const begin = midnight() + part * LENGTH * HOUR
    const end = begin + LENGTH * HOUR
    const status: SeckillStatus = now >= end ? 0 : now < begin ? 1 : 2
    return { part, time: `${clock(part * LENGTH)},${clock((part + 1) * LENGTH)}`, end, status, statusName: STATUS_NAMES[status]! }
  })
}

/** A product in a flash sale, with the id of the product. */
export interface FlashSale {
  id: number
  /** Index of the time slot; if not set, the sale is in all of them. */
  part?: number
  /** Number of pieces in the sale, and of those already sold. */
  total: number
  sold: number
  buyers: Set<number>
}

export const sampleSales = (goods: readonly Goods[]) =>
  goods
    .filter(of => promotionsOf(of).some(({ type }) => type === '1'))
    .map(({ id }, index): FlashSale => {
      const total = 40 + ((id * 7) % 5) * 20
      return { id, part: index ? index % PARTS : undefined, total, sold: Math.round((total * ((id * 31) % 90)) / 100), buyers: new Set() }
    })

export const runsIn = ({ part }: FlashSale, slot: { part: number }) => part === undefined || part === slot.part

export function stateOf({ part }: FlashSale): { status: SeckillStatus; end: number } {
  const slots = daySlots()
  return part === undefined ? slots.find(({ status }) => status === 2)! : slots[part]!
}

export const salePrice = ({ id }: FlashSale, price: number) => cents(price * (0.7 - (id % 3) * 0.05))
export const leftOf = ({ total, sold }: FlashSale, variant?: Variant) => Math.min(total - sold, variant?.stock ?? Infinity)

/** Returns the promotion for a product ordered in a flash sale. */
export function inFlashSale({ flashSales }: World, uid: number, { seckillId, productId }: Extract<PreOrderItem, { productId: number }>): Promotion | undefined {
  if (!seckillId) return undefined
  const sale = flashSales.find(({ id }) => id === seckillId && id === productId) ?? refuse('This sale is not there any more')
  return {
    ids: { seckillId },
    price: variant => salePrice(sale, variant.price),
    check(count) {
      if (stateOf(sale).status !== 2) refuse('This sale is not running now')
      if (count > 1 || sale.buyers.has(uid)) refuse('One for each buyer in this sale')
      if (!leftOf(sale)) refuse('Somebody was faster: the sale is sold out')
    },
    take() {
      sale.sold++
      sale.buyers.add(uid)
    },
  }
}

/** Returns the product of a flash sale. */
export const saleGoods = ({ goods }: World, { id }: FlashSale) => goodsOf(goods, id)
