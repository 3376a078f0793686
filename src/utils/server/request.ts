import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, send, type HttpReply } from '@/platform/http'
import { apiAddress, commonHeaders, isQuiet, noAnswerText, queryText, refuseWithoutSignIn, tokenHeader, wantsNewSignIn, withQuery, type Envelope } from './serverCall'
import type { Reader } from './read'
import { signInRefused, token } from './session'
import { uploader } from './upload'

export type { Page } from './read'
export type { Envelope } from './serverCall'

export interface RequestOptions<T = unknown> {
  /** Makes of `data` what the type promises (see `read.ts`); what cannot be used is a failure. */
  read?: Reader<T>
  /** The user did not start this call: a refusal for want of a sign-in opens no screen. */
  quiet?: boolean
  /** The call may go out without a signed-in user. */
  noAuth?: boolean
  /** The call succeeds whatever the `code` of its reply. */
  noVerify?: boolean
  /** Appended to the address as a query. */
  params?: object
  /** Gives the call up: it fails with an abort that no screen shows. */
  signal?: AbortSignal
}

const TIME_OUT = 30_000

async function call<T>(method: string, path: string, data?: object, options: RequestOptions<T> = {}, form?: unknown): Promise<Envelope<T>> {
  if (!options.noAuth) refuseWithoutSignIn(isQuiet(options))
  const asForm = form !== undefined && form !== null
  const bodyless = method === 'GET' || method === 'HEAD'
  const address = withQuery(apiAddress(path), options.params)
  const sent = token.value
  let reply: HttpReply
  try {
    reply = await send({
      method,
      url: bodyless ? withQuery(address, data) : address,
      headers: {
        ...(asForm ? config.HEADERPARAMS : config.HEADER),
        ...commonHeaders(),
        ...tokenHeader(),
      },
      body: bodyless ? undefined : asForm ? queryText(data ?? {}) : JSON.stringify(data ?? {}),
      timeout: TIME_OUT,
      signal: options.signal,
    })
  } catch (error) {
    if (isAborted(error)) throw error
    throw new Error(noAnswerText(error), { cause: error })
  }
  const envelope = (reply.body && typeof reply.body === 'object' ? reply.body : {}) as Envelope<T>
  if (options.noVerify) return reply.body as Envelope<T>
  if (Number(envelope.code) === 200) return options.read ? { ...envelope, data: readable(options.read(envelope.data)) } : envelope
  if (wantsNewSignIn(envelope)) {
    signInRefused(sent, isQuiet(options))
    throw envelope
  }
  throw (typeof envelope.message === 'string' && envelope.message) || t('request.unknownError')
}

function readable<T>(data: T | undefined): T {
  if (data === undefined) throw t('commons.loadingFailed')
  return data
}

const verb =
  (method: string) =>
  <T = unknown>(path: string, data?: object, options?: RequestOptions<T>, form?: unknown) =>
    call<T>(method, path, data, options, form)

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
