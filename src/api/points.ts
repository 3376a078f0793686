import { flag, list, number, or, page, record, text, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const summary = record(
  {},
  {
    /** What the user has now. */
    integral: number,
    /** All that was ever gained. */
    sumIntegral: number,
    /** All that was spent. */
    deductionIntegral: number,
    frozenIntegral: number,
  },
)

export const postIntegralUser = (signal?: AbortSignal) => backend.get('integral/user', undefined, { read: summary, signal })

const movement = record(
  { title: or(text, ''), integral: or(number, 0) },
  {
    /** 1 for points gained. */
    type: number,
    updateTime: text,
  },
)

export const getIntegralList = (query: Paging, signal?: AbortSignal) => backend.get('integral/list', query, { read: page(movement), signal })

/** What each day of a cycle of sign-ins gives. */
export const getSignConfig = (signal?: AbortSignal) => backend.get('user/sign/config', undefined, { read: list(record({ integral: or(number, 0) })), signal })

const signInState = record(
  {
    /** The day of the cycle that was reached last; 0 once a day was left out. */
    signNum: or(number, 0),
    /** All days on which the user has signed in. */
    sumSignDay: or(number, 0),
    isDaySign: or(flag, false),
  },
  { integral: number },
)
export type DailySignInState = Read<typeof signInState>

export const postSignUser = (signal?: AbortSignal) => backend.post('user/sign/user', { all: 0, integral: 0, sign: 1 }, { read: signInState, signal, onLostResponse: 'readOnly' })

/** One daily sign-in. */
const signIn = record({ title: or(text, ''), number: or(number, 0) }, { createDay: text })
export type DailySignIn = Read<typeof signIn>

export const getSignList = (query: Paging, signal?: AbortSignal) => backend.get('user/sign/list', query, { read: page(signIn), signal })

const findSignIn = () => async () => {
  if (!(await postSignUser()).data.isDaySign) return false
  const [today] = (await getSignList({ page: 1, limit: 1 })).data.list
  return { code: 200, data: { integral: today?.number ?? 0 } }
}

/** Signs in for today, and gives the points that this brought. */
export const setSignIntegral = () => backend.post('user/sign/integral', undefined, { read: record({ integral: or(number, 0) }), onLostResponse: findSignIn })

export const getSignMonthList = (query: Paging, signal?: AbortSignal) =>
  backend.get('user/sign/month', query, { read: page(record({ month: or(text, ''), list: list(signIn) })), signal })
