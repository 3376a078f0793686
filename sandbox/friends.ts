import { tierOf } from '../src/pages/users/user_invite/tiers'
import type { Person } from './people'
import type { World } from './world'

/** Invitations of the sample user before the sandbox started, and the points for them: 10 × 200, 10 × 100 and 5 × 50. */
const BEFORE = { friends: 25, points: 3250 }

/** Returns the number of friends a user has invited, and the points for it. */
export function invitedBy(world: World, uid?: number) {
  const invited = uid === 1 ? { ...BEFORE } : { friends: 0, points: 0 }
  for (const { referrer } of world.people) if (referrer === uid) invited.points += tierOf(++invited.friends).points
  return invited
}

/** Adds the points for an invitation to the inviting user. */
export function thank(world: World, friend: Person, uid: number) {
  const before = invitedBy(world, uid).points
  friend.referrer = uid
  const name = friend.record.nickname
  world.book(uid, 'integral', invitedBy(world, uid).points - before, `A friend joined: ${name} | انضم صديق: ${name} | 好友加入：${name}`)
}
