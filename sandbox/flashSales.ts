import type { FlashSaleStatus } from '../src/api/seckill'
import type { PreOrderItem } from '../src/api/preOrder'
import { roundToCents, findProduct, getPromotions, type ShopProduct, type Variant } from './goods'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import { parseTranslations } from './texts'
import type { World } from './world'

const HOUR = 3_600_000
/** Each day is divided into time slots with their own sales. */
const SLOT_COUNT = 3
const SLOT_HOURS = 24 / SLOT_COUNT

const STATUS_NAMES = ['Ended | انتهى | 已结束', 'Up next | التالي | 即将开始', 'On now | جارٍ الآن | 抢购中'].map(
  parseTranslations,
)
const formatHour = (hour: number) => `${String(hour).padStart(2, '0')}:00`

const getMidnight = () => new Date().setHours(0, 0, 0, 0)

/** Returns today's time slots with their current status. */
export function getTodaySlots() {
  const now = Date.now()
  return Array.from({ length: SLOT_COUNT }, (_, part) => {
    const begin = getMidnight() + part * SLOT_HOURS * HOUR
    const end = begin + SLOT_HOURS * HOUR
    const status: FlashSaleStatus = now >= end ? 0 : now < begin ? 1 : 2
    return {
      part,
      time: `${formatHour(part * SLOT_HOURS)},${formatHour((part + 1) * SLOT_HOURS)}`,
      end,
      status,
      statusName: STATUS_NAMES[status]!,
    }
  })
}

/** A product in a flash sale, with the id of the product. */
export interface FlashSale {
  id: number
  /** Index of the time slot in which the sale takes place; all day if not set. */
  part?: number
  /** Number of pieces in the sale, including those already sold. */
  total: number
  sold: number
  buyers: Set<number>
}

export const createSampleFlashSales = (goods: readonly ShopProduct[]) =>
  goods
    .filter(product => getPromotions(product).some(({ type }) => type === '1'))
    .map(({ id }, index): FlashSale => {
      const total = 40 + ((id * 7) % 5) * 20
      return {
        id,
        part: index ? index % SLOT_COUNT : undefined,
        total,
        sold: Math.round((total * ((id * 31) % 90)) / 100),
        buyers: new Set(),
      }
    })

export const isInSlot = ({ part }: FlashSale, slot: { part: number }) => part === undefined || part === slot.part

export function getSaleStatus({ part }: FlashSale): { status: FlashSaleStatus; end: number } {
  const slots = getTodaySlots()
  return part === undefined ? slots.find(({ status }) => status === 2)! : slots[part]!
}

export const getSalePrice = ({ id }: FlashSale, price: number) => roundToCents(price * (0.7 - (id % 3) * 0.05))
export const getRemainingQuantity = ({ total, sold }: FlashSale, variant?: Variant) =>
  Math.min(total - sold, variant?.stock ?? Infinity)

/** Returns the promotion for a product ordered in a flash sale. */
export function getFlashSalePromotion(
  { flashSales }: World,
  uid: number,
  { seckillId, productId }: Extract<PreOrderItem, { productId: number }>,
): Promotion | undefined {
  if (!seckillId) return undefined
  const sale =
    flashSales.find(({ id }) => id === seckillId && id === productId) ?? refuse('This sale is not there any more')
  return {
    ids: { seckillId },
    price: variant => getSalePrice(sale, variant.price),
    check(count) {
      if (getSaleStatus(sale).status !== 2) refuse('This sale is not running now')
      if (count > 1 || sale.buyers.has(uid)) refuse('One for each buyer in this sale')
      if (!getRemainingQuantity(sale)) refuse('Somebody was faster: the sale is sold out')
    },
    onOrdered() {
      sale.sold++
      sale.buyers.add(uid)
    },
  }
}

export const findSaleProduct = ({ goods }: World, { id }: FlashSale) => findProduct(goods, id)
