import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, isTimeout, send, type HttpReply } from '@/platform/http'
import { isOnline } from '@/platform/network'
import { inServerTime } from './clock'
import { NotSent } from './failure'
import type { AnyReader, Read } from './read'
import {
  apiAddress,
  commonHeaders,
  envelopeOf,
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
import { byOneUser, signInRefused, token } from './session'
import { uploader } from './upload'

export type { Envelope } from './serverCall'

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

async function call<R extends AnyReader>(method: string, path: string, data?: object, options: RequestOptions<R> = {}, form?: unknown): Promise<Envelope<Read<R>>> {
  if (!options.noAuth) refuseWithoutSignIn(isQuiet(options))
  const asForm = form !== undefined && form !== null
  const bodyless = method === 'GET' || method === 'HEAD'
  const address = withQuery(apiAddress(path), options.params)
  const sent = token.value
  const checkUser = byOneUser()
  const ask = () => {
    checkUser()
    return send({
      method,
      url: bodyless ? withQuery(address, data) : address,
      headers: {
        ...(asForm ? config.HEADERPARAMS : config.HEADER),
        ...commonHeaders(),
        ...tokenHeader(),
      },
      body: bodyless ? undefined : asForm ? queryText(data ?? {}) : JSON.stringify(data ?? {}),
      timeout: options.timeout ?? TIME_OUT,
      signal: options.signal,
    })
  }
  const hadNetwork = isOnline()
  let reply: HttpReply
  try {
    reply = await inServerTime(ask, isRefused).finally(checkUser)
  } catch (error) {
    if (isAborted(error)) throw error
    throw hadNetwork || isTimeout(error) ? new Error(noAnswerText(error), { cause: error }) : new NotSent(noAnswerText(error), { cause: error })
  }
  const envelope = envelopeOf(reply.body)
  const { noVerify, accepts = '200' } = options
  if (noVerify || isSuccess(envelope) || String(envelope.code) === accepts) return { ...envelope, data: readWith(options.read, envelope.data) }
  if (wantsNewSignIn(envelope)) {
    signInRefused(sent, isQuiet(options))
    throw envelope
  }
  if (!isServersOwn(reply)) throw new Error(t(reply.status === 504 ? 'request.timeout' : 'commons.networkException'))
  throw envelope.message || t('request.unknownError')
}

const verb =
  (method: string) =>
  <R extends AnyReader>(path: string, data?: object, options?: RequestOptions<R>, form?: unknown) =>
    call(method, path, data, options, form)

/** The one road to the main backend. A call resolves with the reply's envelope; `failureText` words its failures. */
export const request = {
  options: verb('OPTIONS'),
  get: verb('GET'),
  post: verb('POST'),
  put: verb('PUT'),
  head: verb('HEAD'),
  delete: verb('DELETE'),
  trace: verb('TRACE'),
  connect: verb('CONNECT'),
  /** Sends one photo in the part "files"; trade, scanner and recogniser screens use `requestFile`. */
  uploadFile: uploader('files', () => ({ 'X-Time-Zone': Intl.DateTimeFormat().resolvedOptions().timeZone })),
}
