import { flag, list, number, or, page, record, text, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const summary = record(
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

export const postIntegralUser = (signal?: AbortSignal) => backend.get('integral/user', undefined, { read: summary, signal })

const movement = record(
  { title: or(text, ''), integral: or(number, 0) },
  {
    /** 1 for earned points. */
    type: number,
    updateTime: text,
  },
)

export const getIntegralList = (query: Paging, signal?: AbortSignal) => backend.get('integral/list', query, { read: page(movement), signal })

/** Returns the points for each day of a check-in cycle. */
export const getSignConfig = (signal?: AbortSignal) => backend.get('user/sign/config', undefined, { read: list(record({ integral: or(number, 0) })), signal })

const signInState = record(
  {
    /** The last completed day of the cycle; 0 after a missed day. */
    signNum: or(number, 0),
    /** Total number of check-ins. */
    sumSignDay: or(number, 0),
    isDaySign: or(flag, false),
  },
  { integral: number },
)
export type DailySignInState = Read<typeof signInState>

export const postSignUser = (signal?: AbortSignal) => backend.post('user/sign/user', { all: 0, integral: 0, sign: 1 }, { read: signInState, signal, onLostResponse: 'readOnly' })

/** One daily check-in. */
const signIn = record({ title: or(text, ''), number: or(number, 0) }, { createDay: text })
export type DailySignIn = Read<typeof signIn>

export const getSignList = (query: Paging, signal?: AbortSignal) => backend.get('user/sign/list', query, { read: page(signIn), signal })

const findSignIn = () => async () => {
  if (!(await postSignUser()).data.isDaySign) return false
  const [today] = (await getSignList({ page: 1, limit: 1 })).data.list
  return { code: 200, data: { integral: today?.number ?? 0 } }
}

/** Checks in for today and returns the points earned. */
export const setSignIntegral = () => backend.post('user/sign/integral', undefined, { read: record({ integral: or(number, 0) }), onLostResponse: findSignIn })

export const getSignMonthList = (query: Paging, signal?: AbortSignal) =>
  backend.get('user/sign/month', query, { read: page(record({ month: or(text, ''), list: list(signIn) })), signal })
