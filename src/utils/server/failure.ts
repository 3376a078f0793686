import { t } from '@/locale/translator'

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/** A fault of the app's own: its words are for those who write it. */
const isOurs = (failure: unknown) => failure instanceof TypeError || failure instanceof ReferenceError || failure instanceof RangeError

/** The words for any form that a failure can take: a text, an envelope, a record with `msg`, an error, or nothing at all. */
export function failureText(failure: unknown): string {
  if (isText(failure)) return failure
  if (isOurs(failure)) {
    console.error(failure)
    return t('request.unknownError')
  }
  const { message, msg, errMsg } = (failure ?? {}) as Record<string, unknown>
  return [message, msg, errMsg].find(isText) ?? t('request.unknownError')
}

/** The user gave the call up, or a newer one took its place: nothing to show. */
export const wasGivenUp = (failure: unknown) => failure instanceof DOMException && failure.name === 'AbortError'

/** Somebody else has signed in since: what was begun before is given up. */
export const anotherUser = () => new DOMException('Another user', 'AbortError')

/** Refused for want of a sign-in, whose screen is open by now. These refusals come as records, all others as a text or an error. */
export const wantsSignIn = (failure: unknown) => typeof failure === 'object' && failure !== null && !(failure instanceof Error)

/** The call met no network when it began: it never left the phone. */
export class NotSent extends Error {}

/** The server has looked at what it was asked, and said no in its own words. */
export const saidNo = isText

/** It said so, or wants a sign-in: nothing was done. */
export const isRefusal = (failure: unknown) => wantsSignIn(failure) || saidNo(failure)

/** No answer of the server's came, though it may have done what it was asked. */
export const isUnanswered = (failure: unknown) => !isRefusal(failure) && !wasGivenUp(failure) && !(failure instanceof NotSent)
