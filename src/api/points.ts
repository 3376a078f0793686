import { flag, list, number, withDefault, page, record, text, type Paging, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const pointsSummarySchema = record(
  {},
  {
    /** Current balance. */
    integral: number,
    /** Total points earned. */
    sumIntegral: number,
    /** Total points spent. */
    deductionIntegral: number,
    frozenIntegral: number,
  },
)

/** Returns how many points the user has, has earned and has spent. */
export const postIntegralUser = (signal?: AbortSignal) =>
  backend.get('integral/user', undefined, { schema: pointsSummarySchema, signal })

const pointsChangeSchema = record(
  { title: withDefault(text, ''), integral: withDefault(number, 0) },
  {
    /** 1 for earned points; any other value for spent ones. */
    type: number,
    updateTime: text,
  },
)

/** Returns how the user has earned and spent points. */
export const getIntegralList = (query: Paging, signal?: AbortSignal) =>
  backend.get('integral/list', query, { schema: page(pointsChangeSchema), signal })

/**
 * Users earn points by checking in daily. Returns the points for each day of the cycle, which starts again after the
 * last day or a missed one.
 */
export const getSignConfig = (signal?: AbortSignal) =>
  backend.get('user/sign/config', undefined, { schema: list(record({ integral: withDefault(number, 0) })), signal })

const checkInStatusSchema = record(
  {
    /** The last completed day of the cycle (see `getSignConfig`); 0 after a missed day. */
    signNum: withDefault(number, 0),
    /** On how many days the user has ever checked in. */
    sumSignDay: withDefault(number, 0),
    /** Whether the user has checked in today. */
    isDaySign: withDefault(flag, false),
  },
  { /** The user's points. */ integral: number },
)
export type DailyCheckInStatus = Infer<typeof checkInStatusSchema>

/** Returns whether the user has checked in today, and how often so far. Does not check in. */
export const postSignUser = (signal?: AbortSignal) =>
  backend.post(
    'user/sign/user',
    { all: 0, integral: 0, sign: 1 },
    { schema: checkInStatusSchema, signal, onLostResponse: 'readOnly' },
  )

/** One daily check-in. */
const checkInSchema = record(
  { title: withDefault(text, ''), /** The earned points. */ number: withDefault(number, 0) },
  { createDay: text },
)
export type DailyCheckIn = Infer<typeof checkInSchema>

/** Returns the user's daily check-ins, newest first. */
export const getSignList = (query: Paging, signal?: AbortSignal) =>
  backend.get('user/sign/list', query, { schema: page(checkInSchema), signal })

const findTodaysCheckIn = () => async () => {
  if (!(await postSignUser()).data.isDaySign) return false
  const [today] = (await getSignList({ page: 1, limit: 1 })).data.list
  return { code: 200, data: { integral: today?.number ?? 0 } }
}

/** Performs today's daily check-in, and returns the points that the user has earned by it. */
export const setSignIntegral = () =>
  backend.post('user/sign/integral', undefined, {
    schema: record({ integral: withDefault(number, 0) }),
    onLostResponse: findTodaysCheckIn,
  })

/** Returns the user's daily check-ins by month. */
export const getSignMonthList = (query: Paging, signal?: AbortSignal) =>
  backend.get('user/sign/month', query, {
    schema: page(record({ month: withDefault(text, ''), list: list(checkInSchema) })),
    signal,
  })
