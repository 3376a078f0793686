import dayjs from 'dayjs'

/** A user's daily check-in. */
export interface SignIn {
  uid: number
  at: number
  /** Day of the cycle, starting at 1. */
  day: number
  points: number
}

/** Points for each day of the cycle; then a new cycle starts. */
export const REWARDS = [5, 10, 15, 20, 25, 30, 60]

/** Days since each check-in of the sample user: the last three are consecutive, and today's is missing. */
const DAYS_AGO = [1, 2, 3, 12, 13, 14, 15, 40, 41, 75, 76, 77, 110, 140, 141, 170, 171, 172, 205, 235, 265, 295, 325, 326]

const isDay = (at: number, daysAgo: number) => dayjs(at).isSame(dayjs().subtract(daysAgo, 'day'), 'day')

export const isToday = ({ at }: SignIn) => isDay(at, 0)

/** Whether a check-in continues the previous day's. */
const follows = (at: number, last?: SignIn) => !!last && dayjs(last.at).add(1, 'day').isSame(at, 'day')

/** Returns the last completed day of the cycle; 0 after a missed day. */
export const streakOf = (last?: SignIn) => (last && (isToday(last) || follows(Date.now(), last)) ? last.day : 0)

export function nextSignIn(uid: number, last?: SignIn, at = Date.now()): SignIn {
  const day = follows(at, last) ? (last!.day % REWARDS.length) + 1 : 1
  return { uid, at, day, points: REWARDS[day - 1]! }
}

/** Newest first. */
export const sampleSignIns = () =>
  DAYS_AGO.toReversed().reduce<SignIn[]>(
    (known, daysAgo) => [
      nextSignIn(
        1,
        known[0],
        dayjs()
          .subtract(daysAgo, 'day')
          .hour(8)
          .minute(daysAgo % 60)
          .valueOf(),
      ),
      ...known,
    ],
    [],
  )

export const signInTitle = ({ day }: SignIn) => `Daily sign-in, day ${day} | الحضور اليومي، اليوم ${day} | 每日签到，第 ${day} 天`
