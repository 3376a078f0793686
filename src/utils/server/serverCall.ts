import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isTimeout, type HttpResponse } from '@/platform/http'
import { storage } from '@/utils/storage/cache'
import { NoResponseError, SignInRequiredError } from './errors'
import { record, text, type AnySchema, type Infer, type Schema } from './read'
import { checkLogin, token, toLogin } from './session'
import { createAppDataHeaders } from './signedHeader'

/** The format of every response from the main backend. */
export interface Envelope<T = unknown> {
  code: number
  message?: string
  msg?: string
  data: T
}

/** For `onLostResponse`: a successful response without data, in place of the lost one. */
export const SUCCESS: Envelope = { code: 200, data: null }

/**
 * Replaces the server's message about an expired header: the cause is the phone's clock, which the user can correct.
 */
const readMessage: Schema<string> = value =>
  [/X-App-Data/i, /stale|expired/i].every(part => part.test(String(value))) ? t('request.wrongClock') : text(value)
const readMessages = record({}, { message: readMessage, msg: readMessage })

/** Returns the response with messages that can be shown, or an empty object if it is no envelope. */
export const readEnvelope = (body: unknown) => (readMessages(body) ?? {}) as Envelope

const backgroundSignals = new WeakSet<AbortSignal>()

/**
 * Requests with this signal never open the sign-in screen, as with `isBackground` in `RequestOptions`. Returns the
 * signal.
 */
export function markAsBackground(signal = new AbortController().signal) {
  backgroundSignals.add(signal)
  return signal
}

export const isBackgroundRequest = ({ isBackground, signal }: { isBackground?: boolean; signal?: AbortSignal }) =>
  isBackground || (signal !== undefined && backgroundSignals.has(signal))

const SIGN_IN_CODES: unknown[] = [410000, 410001, 410002, 401]

/** Whether the server refused the request because the token is missing or no longer valid. */
export const isSignInRequired = (response: unknown) => SIGN_IN_CODES.includes((response as Envelope | null)?.code)

export const isSuccess = (response: unknown) => Number((response as Envelope | null)?.code) === 200

/** Whether a gateway got no response from the server behind it. */
export const isGatewayError = (status: number) => status >= 502 && status <= 504

/**
 * Whether the response comes from the backend itself, whose responses all have a `code`. A gateway's response does not
 * say whether the request was carried out.
 */
export const isBackendResponse = ({ status, body }: Pick<HttpResponse, 'status' | 'body'>) =>
  !isGatewayError(status) && /^-?\d+$/.test(String((body as Envelope | null)?.code))

/** Whether the backend refused the request. */
export const isRefusedResponse = (response: Pick<HttpResponse, 'status' | 'body'>) =>
  isBackendResponse(response) && !isSuccess(response.body)

/**
 * Validates and converts the data of a response. Throws a `NoResponseError` if it is unusable, because the request may
 * have been carried out.
 */
export function readWith<R extends AnySchema>(schema: R | undefined, data: unknown) {
  const result = schema ? schema(data) : data
  if (schema && result === undefined) throw new NoResponseError(t('commons.loadingFailed'))
  return result as Infer<R>
}

export const buildApiUrl = (path: string) => `${config.HTTP_REQUEST_URL}/api/front/${path}`

/** Returns the fields as a query string, without those that have no value. */
export const toQueryString = (fields: object) =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&')

/** Adds fields to the query string of a URL. */
export const addQuery = (address: string, fields: object = {}) => {
  const query = toQueryString(fields)
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address
}

/** Returns the message for a request without a response. */
export const getNoResponseMessage = (error: unknown) =>
  t(
    isTimeout(error) || (error instanceof Error && /timeout|timed out/i.test(error.message))
      ? 'request.timeout'
      : 'commons.networkException',
  )

/** If nobody is signed in, opens the sign-in screen (unless `isBackground` is set) and throws. */
export function requireSignIn(isBackground = false) {
  if (checkLogin()) return
  if (!isBackground) toLogin()
  throw new SignInRequiredError({ msg: t('request.notLoggedIn') })
}

export const getTokenHeader = (): Record<string, string> => (token.value ? { [config.TOKENNAME]: token.value } : {})

/** The headers of every request to the main backend: encrypted app data, its timestamp and the language. */
export const getCommonHeaders = () => ({ ...createAppDataHeaders(), 'CH-X-Language': storage.getItem('locale') || '' })
