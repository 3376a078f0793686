/** The points shown for the next check-in while the server's list of rewards is not loaded. */
const DEFAULT_REWARD = 10

/**
 * Returns the points for the next daily check-in. `rewards` has the points for each day of the cycle, and `streak` is
 * the number of completed days. After the last day of the cycle, a new one begins.
 */
export const getNextReward = (rewards: readonly number[], streak: number) =>
  rewards[streak] ?? rewards[0] ?? DEFAULT_REWARD

/**
 * Returns the day of the cycle that the next check-in completes. `cycleLength` is 0 while the rewards are not loaded.
 */
export const getNextCycleDay = (cycleLength: number, streak: number) =>
  cycleLength && streak + 1 > cycleLength ? 1 : streak + 1

/** Formats a number of days with exactly four digits, such as "0024". */
export const toFourDigits = (days: number) => String(days).padStart(4, '0').slice(-4)

/** Formats more than 9999 points in units of ten thousand: 12345 as "1.2w". */
export const formatPoints = (points = 0) => (points > 9999 ? `${(points / 10_000).toFixed(1)}w` : String(points))
