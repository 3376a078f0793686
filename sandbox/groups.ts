import type { PreOrderItem } from '../src/api/preOrder'
import { roundToCents, getPromotions, type ShopProduct } from './goods'
import { SAMPLE_BUYERS } from './goodsReviews'
import type { Promotion } from './preOrders'
import { refuse } from './protocol'
import type { World } from './world'

const SECOND = 1000
const HOUR = 3600 * SECOND

/** A group of people who buy the same product together. */
export interface PurchaseGroup {
  id: number
  /** Id of the product, which is also the id of the group purchase. */
  cid: number
  endTime: number
  /** Sample members, and when each of them joins. Real users join by ordering the product. */
  friends: { nickname: string; avatar: string; at: number }[]
  /** Whether the server returns only the required fields of this group. */
  isMinimal?: boolean
}

export const hasGroupPurchase = (product: ShopProduct) => getPromotions(product).some(({ type }) => type === '3')
/** Returns the number of people in a complete group. */
export const getGroupSize = (cid: number) => 2 + (cid % 3)
export const getGroupPrice = (price: number) => roundToCents(price * 0.75)
export const MAX_QUANTITY_PER_ORDER = 2
/** Maximum number of pieces of each variant that are available for group purchases. */
export const MAX_GROUP_STOCK = 40

const createSampleMember = (index: number, at: number) => ({ ...SAMPLE_BUYERS[index % SAMPLE_BUYERS.length]!, at })

/**
 * Creates three groups for each product: one becomes complete while the user is watching, the other two stay incomplete
 * for hours.
 */
export const createSampleGroups = (goods: readonly ShopProduct[]): PurchaseGroup[] =>
  goods.filter(hasGroupPurchase).flatMap(({ id: cid }) =>
    [20 * SECOND, 9 * HOUR, 21 * HOUR].map((joinInterval, index): PurchaseGroup => ({
      id: cid * 10 + index,
      cid,
      endTime: Date.now() + (index * 7 + 2.4) * HOUR,
      isMinimal: index === 2,
      friends: Array.from({ length: getGroupSize(cid) }, (_, n) =>
        createSampleMember(cid + index + n, Date.now() + (n ? n * joinInterval : -HOUR)),
      ),
    })),
  )

/**
 * Returns the current members in the order in which they joined: sample members, and users with a paid order. The list
 * ends when the group is complete.
 */
export function getMembers(world: World, { id, cid, friends }: PurchaseGroup) {
  const users = world.shopOrders
    .filter(({ pinkId, paid }) => pinkId === id && paid)
    .map(({ uid, createTime }) => ({
      uid,
      nickname: world.person(uid)?.record.nickname ?? '',
      avatar: world.person(uid)?.record.avatar ?? '',
      at: Date.parse(`${createTime}Z`),
    }))
  return [...users, ...friends.filter(({ at }) => at <= Date.now()).map(friend => ({ uid: undefined, ...friend }))]
    .sort((a, b) => a.at - b.at)
    .slice(0, getGroupSize(cid))
}

/** Returns the number of missing members. */
export const countMissingMembers = (world: World, group: PurchaseGroup) =>
  getGroupSize(group.cid) - getMembers(world, group).length

/** Returns the promotion for a product ordered in a group, either an existing one or a new one. */
export function getGroupPromotion(
  world: World,
  uid: number,
  { combinationId, pinkId, productId }: Extract<PreOrderItem, { productId: number }>,
): Promotion | undefined {
  if (!combinationId) return undefined
  const { groups } = world
  const joinedGroup = pinkId
    ? (groups.find(({ id, cid }) => id === pinkId && cid === combinationId) ??
      refuse('This group is not there any more'))
    : undefined
  if (combinationId !== productId || !groups.some(({ cid }) => cid === combinationId))
    refuse('This group buy has ended')
  return {
    ids: { combinationId },
    price: ({ price }) => getGroupPrice(price),
    check(count) {
      if (count > MAX_QUANTITY_PER_ORDER) refuse(`At most ${MAX_QUANTITY_PER_ORDER} at once`)
      if (!joinedGroup) return
      if (getMembers(world, joinedGroup).some(member => member.uid === uid)) refuse('You are in this group already')
      if (joinedGroup.endTime <= Date.now()) refuse('This group has ended. You can start one of your own.')
      if (!countMissingMembers(world, joinedGroup)) refuse('This group is full. You can start one of your own.')
    },
    onOrdered(order) {
      const now = Date.now()
      const createGroup = (): PurchaseGroup => ({
        id: now,
        cid: combinationId,
        endTime: now + 24 * HOUR,
        friends: Array.from({ length: getGroupSize(combinationId) - 1 }, (_, n) =>
          createSampleMember(n + 2, now + (n + 1) * 15 * SECOND),
        ),
      })
      const group = joinedGroup ?? createGroup()
      if (!joinedGroup) groups.push(group)
      Object.assign(order, { combinationId, pinkId: group.id })
    },
  }
}
