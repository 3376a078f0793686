/** The default daily reward, if the shop's rules are not loaded. */
const DEFAULT_REWARD = 10

/** The reward for the next sign-in. `streak` is the current day of the cycle; after the last day a new cycle begins. */
export const nextReward = (rewards: readonly number[], streak: number) => rewards[streak] ?? rewards[0] ?? DEFAULT_REWARD

/** The day of the cycle after the next sign-in. */
export const nextDay = (cycle: number, streak: number) => (streak + 1 > cycle ? 1 : streak + 1)

/** Pads to four digits, or keeps the last four. */
export const digitsOf = (days: number) => String(days).padStart(4, '0').slice(-4)

/** Formats points above 9999 in units of ten thousand, for example "1.0w". */
export const shortPoints = (points = 0) => (points > 9999 ? `${(points / 10_000).toFixed(1)}w` : String(points))
