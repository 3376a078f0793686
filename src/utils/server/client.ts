import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, isTimeout, send, type HttpReply } from '@/platform/http'
import { isOnline } from '@/platform/network'
import { sendWithClockCorrection } from './clock'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './errors'
import type { AnyReader, Read } from './read'
import {
  buildApiUrl,
  getCommonHeaders,
  readEnvelope,
  isGatewayError,
  isBackgroundRequest,
  isRefusedReply,
  isBackendReply,
  isSuccess,
  getNoResponseMessage,
  toQueryString,
  readWith,
  requireSignIn,
  getTokenHeader,
  isSignInRequired,
  addQuery,
  type Envelope,
} from './serverCall'
import { clearRejectedToken, token, getUserAbortSignal } from './session'

export interface RequestOptions<R extends AnyReader = AnyReader> {
  /** Validates and converts `data` (see `read.ts`); unusable data is an error. Without it, `data` is not checked. */
  read?: R
  /** The user did not start this request: it never opens the sign-in screen. */
  isBackground?: boolean
  /** Sends the request even when nobody is signed in. */
  noAuth?: boolean
  /** Accepts any `code` in the response. */
  noVerify?: boolean
  /** Another `code` that counts as success. */
  acceptedCode?: string
  /** Appended to the URL as a query string. */
  params?: object
  /** Aborts the request; screens show no message for that. */
  signal?: AbortSignal
  /** In milliseconds. */
  timeout?: number
}

const REQUEST_TIMEOUT_MS = 30_000

/**
 * Sends a request to the main backend; repeats it only if the phone's clock was wrong. Resolves with the response
 * envelope, or fails with one of the errors in `errors.ts`.
 */
export async function call<R extends AnyReader>(method: string, path: string, data?: object, options: RequestOptions<R> = {}, form?: unknown): Promise<Envelope<Read<R>>> {
  if (!options.noAuth) requireSignIn(isBackgroundRequest(options))
  const isForm = form !== undefined && form !== null
  const hasNoBody = method === 'GET' || method === 'HEAD'
  const address = addQuery(buildApiUrl(path), options.params)
  const sentToken = token.value
  const signals = [options.signal, getUserAbortSignal()]
  const sendRequest = () =>
    send({
      method,
      url: hasNoBody ? addQuery(address, data) : address,
      headers: {
        ...(isForm ? config.HEADERPARAMS : config.HEADER),
        ...getCommonHeaders(),
        ...getTokenHeader(),
      },
      body: hasNoBody ? undefined : isForm ? toQueryString(data ?? {}) : JSON.stringify(data ?? {}),
      timeout: options.timeout ?? REQUEST_TIMEOUT_MS,
      signals,
    })
  const hadNetwork = isOnline()
  let reply: HttpReply
  try {
    reply = await sendWithClockCorrection(sendRequest, isRefusedReply)
  } catch (error) {
    if (isAborted(error)) throw error
    const ErrorType = hadNetwork || isTimeout(error) ? NoResponseError : NotSentError
    throw new ErrorType(getNoResponseMessage(error), { cause: error })
  }
  const envelope = readEnvelope(reply.body)
  const { noVerify, acceptedCode = '200' } = options
  if (noVerify || isSuccess(envelope) || String(envelope.code) === acceptedCode) return { ...envelope, data: readWith(options.read, envelope.data) }
  if (isSignInRequired(envelope)) {
    clearRejectedToken(sentToken, isBackgroundRequest(options))
    throw new SignInRequiredError(envelope)
  }
  if (!isBackendReply(reply)) {
    // a gateway's message is in English and says nothing about the request
    const message = isGatewayError(reply.status) ? undefined : envelope.message
    throw new NoResponseError(message || t(reply.status === 504 ? 'request.timeout' : 'commons.networkException'))
  }
  throw new RefusedError(envelope.message || t('request.unknownError'))
}
