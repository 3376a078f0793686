import dayjs from 'dayjs'

/** A user's daily check-in. */
export interface CheckIn {
  uid: number
  at: number
  /** Day of the cycle, starting at 1. */
  day: number
  points: number
}

/** Points for each day of the cycle; then a new cycle starts. */
export const CHECK_IN_REWARDS = [5, 10, 15, 20, 25, 30, 60]

/** Days since each check-in of the sample user: the last three are consecutive, and today's is missing. */
const DAYS_AGO = [
  1, 2, 3, 12, 13, 14, 15, 40, 41, 75, 76, 77, 110, 140, 141, 170, 171, 172, 205, 235, 265, 295, 325, 326,
]

const isOnDay = (at: number, daysAgo: number) => dayjs(at).isSame(dayjs().subtract(daysAgo, 'day'), 'day')

export const isToday = ({ at }: CheckIn) => isOnDay(at, 0)

/** Whether a check-in continues the previous day's. */
const isNextDay = (at: number, last?: CheckIn) => !!last && dayjs(last.at).add(1, 'day').isSame(at, 'day')

/** Returns the last completed day of the cycle; 0 after a missed day. */
export const getStreak = (last?: CheckIn) => (last && (isToday(last) || isNextDay(Date.now(), last)) ? last.day : 0)

export function createNextCheckIn(uid: number, last?: CheckIn, at = Date.now()): CheckIn {
  const day = isNextDay(at, last) ? (last!.day % CHECK_IN_REWARDS.length) + 1 : 1
  return { uid, at, day, points: CHECK_IN_REWARDS[day - 1]! }
}

/** Creates the check-ins of the sample user, newest first. */
export const createSampleCheckIns = () =>
  DAYS_AGO.toReversed().reduce<CheckIn[]>(
    (checkIns, daysAgo) => [
      createNextCheckIn(
        1,
        checkIns[0],
        dayjs()
          .subtract(daysAgo, 'day')
          .hour(8)
          .minute(daysAgo % 60)
          .valueOf(),
      ),
      ...checkIns,
    ],
    [],
  )

export const getCheckInTitle = ({ day }: CheckIn) =>
  `Daily sign-in, day ${day} | الحضور اليومي، اليوم ${day} | 每日签到，第 ${day} 天`
