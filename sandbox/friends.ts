import { getRewardTier } from '../src/pages/users/user_invite/rewardTiers'
import type { Person } from './people'
import type { World } from './world'

/**
 * Invitations of the sample user before the sandbox started, and the points for them: 10 × 200, 10 × 100 and 5 × 50.
 */
const EARLIER_INVITATIONS = { friends: 25, points: 3250 }

/** Returns the number of friends a user has invited, and the points for it. */
export function getInvitationTotals(world: World, uid?: number) {
  const invited = uid === 1 ? { ...EARLIER_INVITATIONS } : { friends: 0, points: 0 }
  for (const { referrer } of world.people)
    if (referrer === uid) invited.points += getRewardTier(++invited.friends).points
  return invited
}

/** Stores who invited a new user, and gives that person the points for the invitation. */
export function rewardInvitation(world: World, friend: Person, uid: number) {
  const previousPoints = getInvitationTotals(world, uid).points
  friend.referrer = uid
  const name = friend.record.nickname
  world.book(
    uid,
    'integral',
    getInvitationTotals(world, uid).points - previousPoints,
    `A friend joined: ${name} | انضم صديق: ${name} | 好友加入：${name}`,
  )
}
