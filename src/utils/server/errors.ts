import { t } from '@/locale/translator'

/** The server has done nothing of what it was asked: trying again is safe. */
class NotDoneError extends Error {}

/** The server, or the app before it sent anything, said no. The message tells the user why. */
export class RefusedError extends NotDoneError {}

/** There was no network when the request began: it never left the phone. */
export class NotSentError extends NotDoneError {}

/** Nobody is signed in, or the server no longer accepts the token. */
export class SignInRequiredError extends NotDoneError {
  /** @param reply what the server answered, or the app in its place. */
  constructor(readonly reply: { message?: string; msg?: string }) {
    super(reply.message ?? reply.msg)
  }
}

/** No usable response: the server may have done what it was asked. */
export class NoResponseError extends Error {}

/** Nobody could tell whether it has arrived, and its message says so: no screen should replace it with its own. */
export class UnconfirmedError extends NoResponseError {}

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/** A fault of the app's own: its words are for those who write it. */
const isOurs = (failure: unknown) => failure instanceof TypeError || failure instanceof ReferenceError || failure instanceof RangeError

/** The words for any form that a failure can take: a text, an envelope, a record with `msg`, an error, or nothing at all. */
export function getErrorMessage(failure: unknown): string {
  if (isText(failure)) return failure
  if (isOurs(failure)) {
    console.error(failure)
    return t('request.unknownError')
  }
  const { message, msg, errMsg } = (failure ?? {}) as Record<string, unknown>
  return [message, msg, errMsg].find(isText) ?? t('request.unknownError')
}

/** The user gave the call up, or a newer one took its place: nothing to show. */
export const isAborted = (failure: unknown) => failure instanceof DOMException && failure.name === 'AbortError'

/** Somebody else has signed in since: what was begun before is given up. */
export const createUserChangedError = () => new DOMException('Another user', 'AbortError')

/** The server answered, and did nothing: it refused, or wants a sign-in. */
export const isRefused = (failure: unknown) => failure instanceof RefusedError || failure instanceof SignInRequiredError

/**
 * The server may have done what it was asked, though no answer says so: any error after sending that is not known to
 * mean the opposite. Of a request that was given up nothing is known either, but nobody waits for it.
 */
export const mayHaveArrived = (failure: unknown) => !(failure instanceof NotDoneError) && !isAborted(failure)
