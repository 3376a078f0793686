import { t } from '@/locale/translator'
import { wait } from '@/utils/screen/wait'
import { getErrorMessage, mayHaveArrived, NotSentError, RefusedError, SignInRequiredError, UnconfirmedError, isAborted } from './errors'
import { userId, getUserAbortSignal } from './session'

/**
 * How long to look for a request whose response was lost: the server may still be working on it, or the connection may
 * return.
 */
const FIND_RESULT_TIMEOUT_MS = 10_000
const FIND_RESULT_INTERVAL_MS = 1500

/** Asks the server whether a request has arrived. Gives its result, or nothing while there is none. */
export type FindResult<T> = () => Promise<T | undefined | false>

const unconfirmed = (cause: unknown) => new UnconfirmedError(t('request.mayHaveArrived'), { cause })

/**
 * Sends a request that must not be repeated. If its response is lost, polls `findResult`: what that finds is a success.
 * Otherwise it fails, and the error says whether the request may have arrived.
 */
export async function sendOnce<R, H>(send: () => Promise<R>, findResult: FindResult<H>): Promise<R | H> {
  const user = getUserAbortSignal()
  try {
    return await send()
  } catch (failure) {
    if (!mayHaveArrived(failure)) throw failure
    let error = unconfirmed(failure)
    for (const until = performance.now() + FIND_RESULT_TIMEOUT_MS; ; await wait(FIND_RESULT_INTERVAL_MS)) {
      user?.throwIfAborted()
      try {
        const result = await findResult()
        if (result) return result
        error = failure as Error
      } catch (reason) {
        // each further question would open the sign-in screen again, whatever the user has opened from there
        if (reason instanceof SignInRequiredError) throw error
        error = unconfirmed(failure)
      }
      if (performance.now() >= until) throw error
    }
  }
}

/** `performance.now()`, because the user may change the system clock. */
const startedAt = performance.now()

/**
 * Looks for a request that was sent earlier. The app may have been closed while the server was still working on it:
 * shortly after the start, "nothing" is not the last word.
 */
export async function findPreviousResult<H>(findResult: () => Promise<H | undefined>): Promise<H | undefined> {
  const result = await findResult()
  if (result || performance.now() >= startedAt + FIND_RESULT_TIMEOUT_MS) return result
  await wait(FIND_RESULT_INTERVAL_MS)
  return findPreviousResult(findResult)
}

/** Called before a request is sent, so that it can note what is there already. */
type PrepareSearch<T> = () => FindResult<T> | Promise<FindResult<T>>

/**
 * What follows when the response to a request is lost, which may have been carried out:
 * - 'readOnly': the request changes nothing on the server.
 * - 'repeatable': sending it again leads to the same state.
 * - 'tracked': whoever sends it keeps a note on the phone, and asks the server by themselves (`useNoted`, `payShopOrder`).
 * - 'unknown': nobody can tell whether it has arrived, and the user is told so.
 * - a function: finds out whether it has arrived. With `otherwise: 'unknown'`, not finding it proves nothing.
 */
export type OnLostResponse<T> = Repeatable | 'unknown' | PrepareSearch<T> | { find: PrepareSearch<T>; otherwise: 'unknown' }
type Repeatable = 'readOnly' | 'repeatable' | 'tracked'

/** A later request that looks the same is meant as a new one. Some phones are without a network for minutes. */
const RETRY_WINDOW_MS = 600_000

/** Searches for requests whose result is still unknown. */
const unresolved = new Map<string, { findResult: FindResult<unknown>; until: number }>()

function unresolvedSearch<T>(key: string) {
  const search = unresolved.get(key)
  return search && performance.now() < search.until ? (search.findResult as FindResult<T>) : undefined
}

async function sendUnrepeated<T>(send: () => Promise<T>, onLostResponse: Exclude<OnLostResponse<T>, Repeatable>, request: string): Promise<T> {
  if (onLostResponse === 'unknown') {
    return send().catch((failure: unknown): never => {
      throw mayHaveArrived(failure) ? unconfirmed(failure) : failure
    })
  }

  const { find, otherwise } = typeof onLostResponse === 'function' ? { find: onLostResponse } : onLostResponse
  let findResult = unresolvedSearch<T>(request)
  try {
    const result = await findResult?.()
    if (result) {
      unresolved.delete(request)
      return result
    }
    findResult ??= await find()
  } catch (failure) {
    if (mayHaveArrived(failure) || failure instanceof NotSentError) {
      throw findResult ? unconfirmed(failure) : new NotSentError(getErrorMessage(failure), { cause: failure })
    }
    // a server that refuses to tell is no reason to send nothing
    if (!(failure instanceof RefusedError)) throw failure
  }

  try {
    const result = findResult ? await sendOnce(send, findResult) : await send()
    unresolved.delete(request)
    return result
  } catch (failure) {
    // it may also have arrived before another user signed in
    if (findResult && (mayHaveArrived(failure) || isAborted(failure))) unresolved.set(request, { findResult, until: performance.now() + RETRY_WINDOW_MS })
    else unresolved.delete(request)
    if (!mayHaveArrived(failure)) throw failure
    throw findResult && !otherwise ? failure : unconfirmed(failure)
  }
}

/** Requests without a result yet that must not be repeated. */
const pending = new Map<string, Promise<unknown>>()

/**
 * Sends a request and does what was declared for a lost response. `key` is the same when the user tries the same again.
 * Whoever leaves the screen meanwhile, comes back and tries again gets the result of the first attempt.
 */
export async function sendAndHandleLostResponse<T>(send: () => Promise<T>, onLostResponse: OnLostResponse<T>, key: string): Promise<T> {
  if (onLostResponse === 'readOnly' || onLostResponse === 'repeatable' || onLostResponse === 'tracked') return send()

  const request = `${userId.value} ${key}`
  const earlier = pending.get(request) as Promise<T> | undefined
  if (earlier) {
    const user = getUserAbortSignal()
    return earlier.catch((failure: unknown) => {
      user?.throwIfAborted()
      if (!isAborted(failure)) throw failure
      return sendAndHandleLostResponse(send, onLostResponse, key)
    })
  }

  const sending = sendUnrepeated(send, onLostResponse, request)
  pending.set(request, sending)
  try {
    return await sending
  } finally {
    pending.delete(request)
  }
}
