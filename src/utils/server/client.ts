import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, isTimeout, send, type HttpReply } from '@/platform/http'
import { isOnline } from '@/platform/network'
import { inServerTime } from './clock'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './failure'
import type { AnyReader, Read } from './read'
import {
  apiAddress,
  commonHeaders,
  envelopeOf,
  isGateway,
  isQuiet,
  isRefused,
  isServersOwn,
  isSuccess,
  noAnswerText,
  queryText,
  readWith,
  refuseWithoutSignIn,
  tokenHeader,
  wantsNewSignIn,
  withQuery,
  type Envelope,
} from './serverCall'
import { signInRefused, token, userSignal } from './session'

export interface RequestOptions<R extends AnyReader = AnyReader> {
  /** Makes of `data` what its type promises (see `read.ts`); what cannot be used is a failure. Without it nobody knows what came. */
  read?: R
  /** The user did not start this call: a refusal for want of a sign-in opens no screen. */
  quiet?: boolean
  /** The call may go out without a signed-in user. */
  noAuth?: boolean
  /** The call succeeds whatever the `code` of its reply. */
  noVerify?: boolean
  /** Another `code` that is no failure. */
  accepts?: string
  /** Appended to the address as a query. */
  params?: object
  /** Gives the call up: it fails with an abort that no screen shows. */
  signal?: AbortSignal
  /** Milliseconds until nobody waits for the answer any more. */
  timeout?: number
}

const TIME_OUT = 30_000

/** One call of the main backend. It resolves with the reply's envelope, fails with one of the errors of `failure.ts`, and repeats nothing. */
export async function call<R extends AnyReader>(method: string, path: string, data?: object, options: RequestOptions<R> = {}, form?: unknown): Promise<Envelope<Read<R>>> {
  if (!options.noAuth) refuseWithoutSignIn(isQuiet(options))
  const asForm = form !== undefined && form !== null
  const bodyless = method === 'GET' || method === 'HEAD'
  const address = withQuery(apiAddress(path), options.params)
  const sent = token.value
  const signals = [options.signal, userSignal()]
  const ask = () =>
    send({
      method,
      url: bodyless ? withQuery(address, data) : address,
      headers: {
        ...(asForm ? config.HEADERPARAMS : config.HEADER),
        ...commonHeaders(),
        ...tokenHeader(),
      },
      body: bodyless ? undefined : asForm ? queryText(data ?? {}) : JSON.stringify(data ?? {}),
      timeout: options.timeout ?? TIME_OUT,
      signals,
    })
  const hadNetwork = isOnline()
  let reply: HttpReply
  try {
    reply = await inServerTime(ask, isRefused)
  } catch (error) {
    if (isAborted(error)) throw error
    const Failure = hadNetwork || isTimeout(error) ? NoResponseError : NotSentError
    throw new Failure(noAnswerText(error), { cause: error })
  }
  const envelope = envelopeOf(reply.body)
  const { noVerify, accepts = '200' } = options
  if (noVerify || isSuccess(envelope) || String(envelope.code) === accepts) return { ...envelope, data: readWith(options.read, envelope.data) }
  if (wantsNewSignIn(envelope)) {
    signInRefused(sent, isQuiet(options))
    throw new SignInRequiredError(envelope)
  }
  if (!isServersOwn(reply)) {
    // a gateway's words are in English, and say nothing about the request
    const message = isGateway(reply.status) ? undefined : envelope.message
    throw new NoResponseError(message || t(reply.status === 504 ? 'request.timeout' : 'commons.networkException'))
  }
  throw new RefusedError(envelope.message || t('request.unknownError'))
}
