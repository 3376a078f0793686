import type { PreOrderItem } from '../src/api/preOrder'
import { roundToCents, getPromotions, type ShopProduct } from './goods'
import { SAMPLE_BUYERS } from './goodsReviews'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import type { World } from './world'

const HOUR = 3_600_000

/** A product whose price friends can cut. It has the id of the product. */
export interface BargainOffer {
  id: number
  /** The product's first available variant. */
  variantId: number
  price: number
  lowestPrice: number
  /** How many friends must cut the price until it is the lowest one. */
  cuts: number
  quota: number
  ends: number
}

/** One user's bargain. */
export interface Bargain {
  id: number
  offer: BargainOffer
  uid: number
  cuts: { uid?: number; nickname: string; avatar: string; at: number; amount: number }[]
  /** The order number. */
  orderNo?: string
}

/** One of these offers is sold out, and one has ended. */
export const createSampleBargainOffers = (goods: readonly ShopProduct[]): BargainOffer[] =>
  goods
    .filter(product => getPromotions(product).some(({ type }) => type === '2'))
    .map(({ id, variants }, index): BargainOffer => {
      const { id: variantId, price } = variants.find(({ stock }) => stock) ?? variants[0]!
      return {
        id,
        variantId,
        price,
        lowestPrice: roundToCents(price * 0.45),
        cuts: 2 + (index % 4),
        quota: index === 4 ? 0 : 8 + ((index * 7) % 30),
        ends: Date.now() + (index === 7 ? -2 : 2.4 + index * 9.3) * HOUR,
      }
    })

export const getRemainingAmount = ({ offer, cuts }: Bargain) =>
  roundToCents(offer.price - offer.lowestPrice - cuts.reduce((sum, { amount }) => sum + amount, 0))
export const isBargainOpen = ({ offer }: Pick<Bargain, 'offer'>) => offer.ends > Date.now() && offer.quota > 0

/** Reduces the price by a part of the amount that remains above the lowest price; the last cut removes all of it. */
export function cutPrice(
  bargain: Bargain,
  friend: { uid?: number; nickname: string; avatar: string },
  at = Date.now(),
) {
  const remaining = getRemainingAmount(bargain)
  if (!remaining) refuse('Nothing is left to cut')
  const missingCuts = bargain.offer.cuts - bargain.cuts.length
  const amount =
    missingCuts > 1
      ? roundToCents((remaining / missingCuts) * (0.7 + ((bargain.id * 7 + missingCuts * 3) % 7) / 10))
      : remaining
  bargain.cuts.unshift({ ...friend, at, amount })
  return amount
}

export const getNextFriend = ({ id, cuts }: Bargain) => SAMPLE_BUYERS[(id + cuts.length) % SAMPLE_BUYERS.length]!

/** The sample user's bargains: running, successful and expired. */
export function createSampleBargains(offers: readonly BargainOffer[]) {
  const createBargain = (id: number, offer: BargainOffer, friendCount: number): Bargain => {
    const bargain: Bargain = { id, offer, uid: 1, cuts: [] }
    cutPrice(
      bargain,
      { uid: 1, nickname: 'Amina Rahman', avatar: '/pictures/person/woman-with-headscarf-medium.jpg' },
      Date.now() - 9 * HOUR,
    )
    for (let friend = 0; friend < friendCount; friend++)
      cutPrice(bargain, getNextFriend(bargain), Date.now() - (8 - friend) * HOUR)
    return bargain
  }
  return offers.length > 7
    ? [createBargain(3, offers[3]!, 3), createBargain(2, offers[2]!, 3), createBargain(1, offers[7]!, 1)]
    : []
}

/** Returns the promotion for a product ordered through a bargain. */
export function getBargainPromotion(
  world: World,
  uid: number,
  { bargainId, bargainUserId, productId, attrValueId }: Extract<PreOrderItem, { productId: number }>,
): Promotion | undefined {
  if (!bargainId) return undefined
  const bargain =
    world.bargains.find(
      ({ id, offer, uid: owner }) => id === bargainUserId && offer.id === bargainId && owner === uid,
    ) ?? refuse('This is not your bargain')
  const { offer } = bargain
  if (productId !== offer.id || attrValueId !== offer.variantId) refuse('This bargain is for other goods')
  return {
    ids: { bargainId },
    price: () => offer.lowestPrice,
    check(count) {
      if (count !== 1) refuse('One of these for each bargain')
      if (getRemainingAmount(bargain)) refuse('Your friends have not cut the whole price yet')
      if (bargain.orderNo) refuse('You have ordered this. You find it among your orders.')
      if (!isBargainOpen(bargain)) refuse('This bargain has ended')
    },
    onOrdered({ orderId }) {
      bargain.orderNo = orderId
      offer.quota--
    },
  }
}
