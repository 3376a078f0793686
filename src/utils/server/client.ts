import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, isTimeout, send, type HttpResponse } from '@/platform/http'
import { isOnline } from '@/platform/network'
import { sendWithClockCorrection } from './clock'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './errors'
import type { AnySchema, Infer } from './read'
import {
  buildApiUrl,
  getCommonHeaders,
  readEnvelope,
  isGatewayError,
  isBackgroundRequest,
  isRefusedResponse,
  isBackendResponse,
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

export interface RequestOptions<R extends AnySchema = AnySchema> {
  /** Validates and converts `data` (see `read.ts`); unusable data is an error. Without it, `data` is not checked. */
  schema?: R
  /**
   * For requests that must not open the sign-in screen if the token is rejected, mostly because the user did not start
   * them.
   */
  isBackground?: boolean
  /** Sends the request even when nobody is signed in. */
  noAuth?: boolean
  /** Accepts any `code` in the response. */
  noVerify?: boolean
  /** Another `code` in the response that counts as success, besides 200. */
  acceptedCode?: string
  /** Appended to the URL as a query string. */
  params?: object
  /** Aborts the request; screens show no message for that. */
  signal?: AbortSignal
  /** The timeout in milliseconds. */
  timeout?: number
}

const REQUEST_TIMEOUT_MS = 30_000

/**
 * Sends a request to the main backend; repeats it only if the phone's clock was wrong. Resolves with the response
 * envelope, or fails with one of the errors in `errors.ts`. With any value for `form`, the data is sent URL-encoded
 * instead of as JSON.
 */
export async function sendToBackend<R extends AnySchema>(
  method: string,
  path: string,
  data?: object,
  options: RequestOptions<R> = {},
  form?: unknown,
): Promise<Envelope<Infer<R>>> {
  if (!options.noAuth) requireSignIn(isBackgroundRequest(options))
  const isForm = form !== undefined && form !== null
  const hasNoBody = method === 'GET' || method === 'HEAD'
  const url = addQuery(buildApiUrl(path), options.params)
  const sentToken = token.value
  const signals = [options.signal, getUserAbortSignal()]
  const sendRequest = () =>
    send({
      method,
      url: hasNoBody ? addQuery(url, data) : url,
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
  let response: HttpResponse
  try {
    response = await sendWithClockCorrection(sendRequest, isRefusedResponse)
  } catch (error) {
    if (isAborted(error)) throw error
    const ErrorType = hadNetwork || isTimeout(error) ? NoResponseError : NotSentError
    throw new ErrorType(getNoResponseMessage(error), { cause: error })
  }
  const envelope = readEnvelope(response.body)
  const { noVerify, acceptedCode = '200' } = options
  if (noVerify || isSuccess(envelope) || String(envelope.code) === acceptedCode) {
    // the server's default message is not meant for users
    const message = envelope.message === 'success' ? undefined : envelope.message
    return { ...envelope, message, data: readWith(options.schema, envelope.data) }
  }
  if (isSignInRequired(envelope)) {
    clearRejectedToken(sentToken, isBackgroundRequest(options))
    throw new SignInRequiredError(envelope)
  }
  if (!isBackendResponse(response)) {
    // a gateway's message is in English and says nothing about the request
    const message = isGatewayError(response.status) ? undefined : envelope.message
    throw new NoResponseError(message || t(response.status === 504 ? 'request.timeout' : 'commons.networkException'))
  }
  throw new RefusedError(envelope.message || t('request.unknownError'))
}
