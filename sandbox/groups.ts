import type { PreOrderItem } from '../src/api/preOrder'
import { cents, promotionsOf, type Goods } from './goods'
import { BUYERS } from './goodsReviews'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import type { World } from './world'

const SECOND = 1000
const HOUR = 3600 * SECOND

/** A group of people who buy the same product together. */
export interface Group {
  id: number
  /** Id of the product, which is also the id of the group purchase. */
  cid: number
  ends: number
  /** Sample members with the time at which they join. Users join by ordering. */
  friends: { nickname: string; avatar: string; at: number }[]
  /** Whether its details only contain the required fields. */
  isSilent?: boolean
}

export const isGroupBuy = (of: Goods) => promotionsOf(of).some(({ type }) => type === '3')
/** Returns the number of people in a complete group. */
export const sizeOf = (cid: number) => 2 + (cid % 3)
export const groupPrice = (price: number) => cents(price * 0.75)
/** Maximum quantity per order. */
export const ONCE = 2
/** Available pieces of each variant. */
export const QUOTA = 40

const friend = (index: number, at: number) => ({ ...BUYERS[index % BUYERS.length]!, at })

/** Three groups for each product: one fills up while the user is watching, two wait for the user. */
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

/** Returns the current members in the order in which they joined: sample members, and users with a paid order. The list ends when the group is complete. */
export function membersOf(world: World, { id, cid, friends }: Group) {
  const users = world.shopOrders
    .filter(({ pinkId, paid }) => pinkId === id && paid)
    .map(({ uid, createTime }) => ({ uid, nickname: world.person(uid)?.record.nickname ?? '', avatar: world.person(uid)?.record.avatar ?? '', at: Date.parse(`${createTime}Z`) }))
  return [...users, ...friends.filter(({ at }) => at <= Date.now()).map(friend => ({ uid: undefined, ...friend }))].sort((a, b) => a.at - b.at).slice(0, sizeOf(cid))
}

/** Returns the number of missing members. */
export const missingIn = (world: World, group: Group) => sizeOf(group.cid) - membersOf(world, group).length

/** Returns the promotion for a product ordered in a group, either an existing one or a new one. */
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
