import type { PreOrderItem } from '../src/api/preOrder'
import { cents, promotionsOf, type Goods } from './goods'
import { BUYERS } from './goodsReviews'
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
  /** The lowest price, and the number of cuts needed to reach it. */
  least: number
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

/** One of them is sold out, and one has ended. */
export const sampleOffers = (goods: readonly Goods[]): BargainOffer[] =>
  goods
    .filter(of => promotionsOf(of).some(({ type }) => type === '2'))
    .map(({ id, variants }, index) => {
      const { id: variantId, price } = variants.find(({ stock }) => stock) ?? variants[0]!
      return {
        id,
        variantId,
        price,
        least: cents(price * 0.45),
        cuts: 2 + (index % 4),
        quota: index === 4 ? 0 : 8 + ((index * 7) % 30),
        ends: Date.now() + (index === 7 ? -2 : 2.4 + index * 9.3) * HOUR,
      }
    })

export const leftOf = ({ offer, cuts }: Bargain) => cents(offer.price - offer.least - cuts.reduce((sum, { amount }) => sum + amount, 0))
export const isOpen = ({ offer }: Pick<Bargain, 'offer'>) => offer.ends > Date.now() && offer.quota > 0

/** Reduces the price by a part of the remaining amount; the last cut removes all of it. */
export function cut(bargain: Bargain, who: { uid?: number; nickname: string; avatar: string }, at = Date.now()) {
  const left = leftOf(bargain)
  if (!left) refuse('Nothing is left to cut')
  const missing = bargain.offer.cuts - bargain.cuts.length
  const amount = missing > 1 ? cents((left / missing) * (0.7 + ((bargain.id * 7 + missing * 3) % 7) / 10)) : left
  bargain.cuts.unshift({ ...who, at, amount })
  return amount
}

export const friendOf = ({ id, cuts }: Bargain) => BUYERS[(id + cuts.length) % BUYERS.length]!

/** The sample user's bargains: running, successful and expired. */
export function sampleBargains(offers: readonly BargainOffer[]) {
  const begin = (id: number, offer: BargainOffer, friends: number): Bargain => {
    const bargain: Bargain = { id, offer, uid: 1, cuts: [] }
    cut(bargain, { uid: 1, nickname: 'Amina Rahman', avatar: '/pictures/person/woman-with-headscarf-medium.jpg' }, Date.now() - 9 * HOUR)
    for (let friend = 0; friend < friends; friend++) cut(bargain, friendOf(bargain), Date.now() - (8 - friend) * HOUR)
    return bargain
  }
  return offers.length > 7 ? [begin(3, offers[3]!, 3), begin(2, offers[2]!, 3), begin(1, offers[7]!, 1)] : []
}

/** Returns the promotion for a product ordered through a bargain. */
export function inBargain(world: World, uid: number, { bargainId, bargainUserId, productId, attrValueId }: Extract<PreOrderItem, { productId: number }>): Promotion | undefined {
  if (!bargainId) return undefined
  const bargain = world.bargains.find(one => one.id === bargainUserId && one.offer.id === bargainId && one.uid === uid) ?? refuse('This is not your bargain')
  const { offer } = bargain
  if (productId !== offer.id || attrValueId !== offer.variantId) refuse('This bargain is for other goods')
  return {
    ids: { bargainId },
    price: () => offer.least,
    check(count) {
      if (count !== 1) refuse('One of these for each bargain')
      if (leftOf(bargain)) refuse('Your friends have not cut the whole price yet')
      if (bargain.orderNo) refuse('You have ordered this. You find it among your orders.')
      if (!isOpen(bargain)) refuse('This bargain has ended')
    },
    take({ orderId }) {
      bargain.orderNo = orderId
      offer.quota--
    },
  }
}
