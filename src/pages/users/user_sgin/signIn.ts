/** What the shop gives for a day when its rules are not known. */
const USUAL = 10

/** What signing in brings next, by the day of the cycle that was reached: after the last one a new cycle begins. */
export const nextReward = (rewards: readonly number[], streak: number) => rewards[streak] ?? rewards[0] ?? USUAL

/** The day of the cycle after another sign-in. */
export const nextDay = (cycle: number, streak: number) => (streak + 1 > cycle ? 1 : streak + 1)

/** Four digits; the last ones of a longer number. */
export const digitsOf = (days: number) => String(days).padStart(4, '0').slice(-4)

/** "9999", then "1.0w": in ten thousands. */
export const shortPoints = (points = 0) => (points > 9999 ? `${(points / 10_000).toFixed(1)}w` : String(points))
