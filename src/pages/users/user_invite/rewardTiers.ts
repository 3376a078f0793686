/**
 * The points for each invited friend: fewer, the more friends the user has invited. `phase` is the number in the tier's
 * message keys.
 */
export const REWARD_TIERS = [
  { phase: 1, maxInvited: 10, points: 200 },
  { phase: 2, maxInvited: 20, points: 100 },
  { phase: 3, maxInvited: Number.POSITIVE_INFINITY, points: 50 },
] as const

/** Returns the tier of a user who has invited this many friends. */
export const getRewardTier = (invitedCount: number) =>
  REWARD_TIERS.find(({ maxInvited }) => invitedCount <= maxInvited) ?? REWARD_TIERS[0]

/** Returns how much of the maximum number of invitations is used, in percent. */
export const getInvitePercent = (invitedCount: number, maxCount: number) =>
  maxCount > 0 ? Math.min(100, (invitedCount / maxCount) * 100) : 0
