import { t } from '@/locale/translator'
import { isAborted } from '@/platform/http'

export { isAborted }

/** The server did not carry out the request: retrying is safe. */
class NotDoneError extends Error {}

/** Refused by the server, or by the app before sending. The message is for the user. */
export class RefusedError extends NotDoneError {}

/** Not sent, because there was no network or because a request that must come first has failed. */
export class NotSentError extends NotDoneError {}

/** Nobody is signed in, or the server no longer accepts the token. */
export class SignInRequiredError extends NotDoneError {
  /** @param reply the server's response, or one created by the app. */
  constructor(readonly reply: { message?: string; msg?: string }) {
    super(reply.message ?? reply.msg)
  }
}

/** No usable response: the server may have carried out the request. */
export class NoResponseError extends Error {}

/**
 * The response was lost, and the app could not find out whether the request had arrived. The message says so: screens
 * should not replace it with their own.
 */
export class UnconfirmedError extends NoResponseError {}

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/** A bug in the app: its message is not for users. */
const isProgrammingError = (error: unknown) =>
  error instanceof TypeError || error instanceof ReferenceError || error instanceof RangeError

/**
 * Returns the message for the user from any kind of error: a text, an envelope, a record with `msg`, an `Error`, or
 * nothing.
 */
export function getErrorMessage(error: unknown): string {
  if (isText(error)) return error
  if (isProgrammingError(error)) {
    console.error(error)
    return t('request.unknownError')
  }
  const { message, msg, errMsg } = (error ?? {}) as Record<string, unknown>
  return [message, msg, errMsg].find(isText) ?? t('request.unknownError')
}

/** Creates the error of requests that are aborted because another user has signed in. */
export const createUserChangedError = () => new DOMException('Another user', 'AbortError')

/** Whether the server refused the request or requires a sign-in: nothing was changed. */
export const isRefused = (error: unknown) => error instanceof RefusedError || error instanceof SignInRequiredError

/**
 * Whether the server may have carried out the request: true for every error that does not exclude it. Aborted requests
 * do not count, because nothing waits for their result.
 */
export const mayHaveArrived = (error: unknown) => !(error instanceof NotDoneError) && !isAborted(error)
