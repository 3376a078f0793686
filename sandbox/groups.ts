import type { PreOrderItem } from '../src/api/preOrder'
import { cents, promotionsOf, type Goods } from './goods'
import { BUYERS } from './goodsReviews'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import type { World } from './world'

const SECOND = 1000
const HOUR = 3600 * SECOND

/** People who buy the same goods together. */
export interface Group {
  id: number
  /** The goods, which are also the id of the group buy. */
  cid: number
  ends: number
  /** Sample people, each with the moment at which they join. Users join with their orders. */
  friends: { nickname: string; avatar: string; at: number }[]
  /** Its page is told no more than it must be. */
  isSilent?: boolean
}

export const isGroupBuy = (of: Goods) => promotionsOf(of).some(({ type }) => type === '3')
/** How many make a group. */
export const sizeOf = (cid: number) => 2 + (cid % 3)
export const groupPrice = (price: number) => cents(price * 0.75)
/** How many one order may take. */
export const ONCE = 2
/** Pieces of each variant that the group buy has. */
export const QUOTA = 40

const friend = (index: number, at: number) => ({ ...BUYERS[index % BUYERS.length]!, at })

/** Three groups for each: one fills while somebody looks on, two wait for them. */
export const sampleGroups = (goods: readonly Goods[]): Group[] =>
  goods.filter(isGroupBuy).flatMap(({ id: cid }) =>
    [20 * SECOND, 9 * HOUR, 21 * HOUR].map((pace, index) => ({
      id: cid * 10 + index,
      cid,
      ends: Date.now() + (index * 7 + 2.4) * HOUR,
      isSilent: index === 2,
      friends: Array.from({ length: sizeOf(cid) }, (_, n) => friend(cid + index + n, Date.now() + (n ? n * pace : -HOUR))),
    })),
  )

/** Who is in a group now, as they came: friends in their time, users with an order that is paid; until it is full. */
export function membersOf(world: World, { id, cid, friends }: Group) {
  const users = world.shopOrders
    .filter(({ pinkId, paid }) => pinkId === id && paid)
    .map(({ uid, createTime }) => ({ uid, nickname: world.person(uid)?.record.nickname ?? '', avatar: world.person(uid)?.record.avatar ?? '', at: Date.parse(`${createTime}Z`) }))
  return [...users, ...friends.filter(({ at }) => at <= Date.now()).map(friend => ({ uid: undefined, ...friend }))].sort((a, b) => a.at - b.at).slice(0, sizeOf(cid))
}

/** How many are missing. */
export const missingIn = (world: World, group: Group) => sizeOf(group.cid) - membersOf(world, group).length

/** Somebody wants to buy in a group: in a friend's, or in one of their own. */
export function inGroup(world: World, uid: number, { combinationId, pinkId, productId }: Extract<PreOrderItem, { productId: number }>): Promotion | undefined {
  if (!combinationId) return undefined
  const { groups } = world
  const joined = pinkId ? (groups.find(({ id, cid }) => id === pinkId && cid === combinationId) ?? refuse('This group is not there any more')) : undefined
  if (combinationId !== productId || !groups.some(({ cid }) => cid === combinationId)) refuse('This group buy has ended')
  return {
    ids: { combinationId },
    price: ({ price }) => groupPrice(price),
    check(count) {
      if (count > ONCE) refuse(`At most ${ONCE} at once`)
      if (!joined) return
      if (membersOf(world, joined).some(member => member.uid === uid)) refuse('You are in this group already')
      if (joined.ends <= Date.now()) refuse('This group has ended. You can start one of your own.')
      if (!missingIn(world, joined)) refuse('This group is full. You can start one of your own.')
    },
    take(order) {
      const now = Date.now()
      const started = (): Group => ({
        id: now,
        cid: combinationId,
        ends: now + 24 * HOUR,
        friends: Array.from({ length: sizeOf(combinationId) - 1 }, (_, n) => friend(n + 2, now + (n + 1) * 15 * SECOND)),
      })
      const group = joined ?? started()
      if (!joined) groups.push(group)
      Object.assign(order, { combinationId, pinkId: group.id })
    },
  }
}
