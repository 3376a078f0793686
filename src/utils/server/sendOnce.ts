import { t } from '@/locale/translator'
import { wait } from '@/utils/screen/wait'
import {
  getErrorMessage,
  mayHaveArrived,
  NotSentError,
  RefusedError,
  SignInRequiredError,
  UnconfirmedError,
  isAborted,
} from './errors'
import { userId, getUserAbortSignal } from './session'

/**
 * How long to look for a request whose response was lost: the server may still be working on it, or the connection may
 * return.
 */
const FIND_RESULT_TIMEOUT_MS = 10_000
const FIND_RESULT_INTERVAL_MS = 1500

/** Checks whether a request has arrived. Returns its result, or nothing if there is none yet. */
export type FindResult<T> = () => Promise<T | undefined | false>

const createUnconfirmedError = (cause: unknown) => new UnconfirmedError(t('request.mayHaveArrived'), { cause })

/**
 * Sends a request that must not be repeated. If the response is lost, polls `findResult` and returns what it finds. If
 * it finds nothing, fails with an `UnconfirmedError`, because the server may still carry out the request.
 */
export async function sendOnce<R, F>(send: () => Promise<R>, findResult: FindResult<F>): Promise<R | F> {
  const userSignal = getUserAbortSignal()
  try {
    return await send()
  } catch (error) {
    if (!mayHaveArrived(error)) throw error
    for (const until = performance.now() + FIND_RESULT_TIMEOUT_MS; ; await wait(FIND_RESULT_INTERVAL_MS)) {
      userSignal?.throwIfAborted()
      try {
        const result = await findResult()
        if (result) return result
      } catch (findError) {
        // searching again would open the sign-in screen again
        if (findError instanceof SignInRequiredError) throw createUnconfirmedError(error)
      }
      if (performance.now() >= until) throw createUnconfirmedError(error)
    }
  }
}

/** Measured with `performance.now()`, because the user may change the system clock. */
const appStartedAt = performance.now()

/**
 * Looks for the result of a request that was sent earlier. In the first seconds after the app's start it keeps looking:
 * the server may still be processing a request that was sent before the app was closed.
 */
export async function findPreviousResult<T>(findResult: () => Promise<T | undefined>): Promise<T | undefined> {
  const result = await findResult()
  if (result || performance.now() >= appStartedAt + FIND_RESULT_TIMEOUT_MS) return result
  await wait(FIND_RESULT_INTERVAL_MS)
  return findPreviousResult(findResult)
}

/**
 * Called before a request is sent, so that it can load the state to compare with later. Returns the search for the
 * result.
 */
type PrepareSearch<T> = () => FindResult<T> | Promise<FindResult<T>>

/**
 * What to do when the response to a request is lost, although the server may have carried it out:
 * - 'readOnly': nothing, because the request changes nothing on the server.
 * - 'repeatable': nothing, because sending it again leads to the same state.
 * - 'tracked': nothing, because the caller handles it (`sendMoney`, `sendOnce`).
 * - 'unknown': tell the user that the request may have arrived.
 * - a function: check whether it has arrived. If it is not found, it may still arrive: the next attempt checks that
 *   first.
 */
export type OnLostResponse<T> = Repeatable | 'unknown' | PrepareSearch<T>
type Repeatable = 'readOnly' | 'repeatable' | 'tracked'

/** After this time, an identical request counts as a new one. Some phones are offline for minutes. */
const RETRY_WINDOW_MS = 600_000

/** How to find the results of requests that may have arrived, by user and request. */
const unresolved = new Map<string, { findResult: FindResult<unknown>; until: number }>()

function getUnresolvedSearch<T>(key: string) {
  const search = unresolved.get(key)
  return search && performance.now() < search.until ? (search.findResult as FindResult<T>) : undefined
}

/** For requests whose result cannot be found: after a lost response, only the user can check whether it has arrived. */
export const sendUnchecked = <T>(send: () => Promise<T>) =>
  send().catch((error: unknown): never => {
    throw mayHaveArrived(error) ? createUnconfirmedError(error) : error
  })

async function sendWithResultSearch<T>(
  send: () => Promise<T>,
  prepareSearch: PrepareSearch<T>,
  request: string,
): Promise<T> {
  let findResult = getUnresolvedSearch<T>(request)
  try {
    const result = await findResult?.()
    if (result) {
      unresolved.delete(request)
      return result
    }
    findResult ??= await prepareSearch()
  } catch (error) {
    if (mayHaveArrived(error) || error instanceof NotSentError) {
      throw findResult ? createUnconfirmedError(error) : new NotSentError(getErrorMessage(error), { cause: error })
    }
    // if the server refuses the search, the request can still be sent
    if (!(error instanceof RefusedError)) throw error
  }

  try {
    const result = findResult ? await sendOnce(send, findResult) : await sendUnchecked(send)
    unresolved.delete(request)
    return result
  } catch (error) {
    // an aborted request may have arrived too: if the same user repeats it, its result is looked for first
    if (findResult && (mayHaveArrived(error) || isAborted(error)))
      unresolved.set(request, { findResult, until: performance.now() + RETRY_WINDOW_MS })
    throw error
  }
}

/** Requests in progress that must not be repeated. */
const pending = new Map<string, Promise<unknown>>()

/**
 * Sends a request and handles a lost response as `onLostResponse` specifies. `key` identifies the request: if the user
 * sends it again while it is in progress, both calls get the same result.
 */
export async function sendAndHandleLostResponse<T>(
  send: () => Promise<T>,
  onLostResponse: OnLostResponse<T>,
  key: string,
): Promise<T> {
  if (onLostResponse === 'readOnly' || onLostResponse === 'repeatable' || onLostResponse === 'tracked') return send()

  const request = `${userId.value} ${key}`
  const pendingRequest = pending.get(request) as Promise<T> | undefined
  if (pendingRequest) {
    const userSignal = getUserAbortSignal()
    return pendingRequest.catch((error: unknown) => {
      userSignal?.throwIfAborted()
      if (!isAborted(error)) throw error
      return sendAndHandleLostResponse(send, onLostResponse, key)
    })
  }

  const newRequest =
    onLostResponse === 'unknown' ? sendUnchecked(send) : sendWithResultSearch(send, onLostResponse, request)
  pending.set(request, newRequest)
  try {
    return await newRequest
  } finally {
    pending.delete(request)
  }
}
