import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isTimeout, type HttpReply } from '@/platform/http'
import { storage } from '@/utils/storage/cache'
import { NoResponseError, SignInRequiredError } from './errors'
import { record, text, type AnyReader, type Read, type Reader } from './read'
import { checkLogin, token, toLogin } from './session'
import { createSignedHeaders } from './signedHeader'

/** Every reply of the main backend. */
export interface Envelope<T = unknown> {
  code: number
  message?: string
  msg?: string
  data: T
}

/** Stands for a lost response whose data nobody needs. */
export const SUCCESS: Envelope = { code: 200, data: null }

/** What the server says of the time in the signed header comes from the phone's clock: that the user can set right. */
const spoken: Reader<string> = value => ([/X-App-Data/i, /stale|expired/i].every(part => part.test(String(value))) ? t('request.wrongClock') : text(value))
const words = record({}, { message: spoken, msg: spoken })

/** A reply whose words can be shown; one that is no envelope holds nothing. */
export const readEnvelope = (body: unknown) => (words(body) ?? {}) as Envelope

const quietSignals = new WeakSet<AbortSignal>()

/** Calls with this signal were not started by the user: see `quiet` of the request's options. */
export function markAsBackground(signal = new AbortController().signal) {
  quietSignals.add(signal)
  return signal
}

export const isBackgroundRequest = ({ isBackground: quiet, signal }: { isBackground?: boolean; signal?: AbortSignal }) =>
  quiet || (signal !== undefined && quietSignals.has(signal))

const SIGN_IN_CODES: unknown[] = [410000, 410001, 410002, 401]

/** The server does not take the sign-in that came with the call. */
export const isSignInRequired = (reply: unknown) => SIGN_IN_CODES.includes((reply as Envelope | null)?.code)

export const isSuccess = (reply: unknown) => Number((reply as Envelope | null)?.code) === 200

/** A server in front of the real one that got no answer from it. */
export const isGatewayError = (status: number) => status >= 502 && status <= 504

/**
 * The server has spoken, which every reply of its own says with a `code`. A gateway that gave up on it speaks in its
 * place, and knows nothing of what the server did.
 */
export const isBackendReply = ({ status, body }: Pick<HttpReply, 'status' | 'body'>) => !isGatewayError(status) && /^-?\d+$/.test(String((body as Envelope | null)?.code))

/** The server says that it did not do what it was asked. */
export const isRefusedReply = (reply: Pick<HttpReply, 'status' | 'body'>) => isBackendReply(reply) && !isSuccess(reply.body)

/** What the caller's reader makes of an answer. One that cannot be used is no refusal: what was asked may be done. */
export function readWith<R extends AnyReader>(read: R | undefined, answer: unknown) {
  const known = read ? read(answer) : answer
  if (read && known === undefined) throw new NoResponseError(t('commons.loadingFailed'))
  return known as Read<R>
}

export const buildApiUrl = (path: string) => `${config.HTTP_REQUEST_URL}/api/front/${path}`

/** Fields without a value are left out. */
export const toQueryString = (fields: object) =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&')

export const addQuery = (address: string, fields: object = {}) => {
  const query = toQueryString(fields)
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address
}

/** The words for a call that got no answer. */
export const getNoResponseMessage = (error: unknown) =>
  t(isTimeout(error) || (error instanceof Error && /timeout|timed out/i.test(error.message)) ? 'request.timeout' : 'commons.networkException')

/** Refuses a call that needs a signed-in user when there is none; nothing is sent then. */
export function requireSignIn(isBackground = false) {
  if (token.value || checkLogin()) return
  if (!isBackground) toLogin()
  throw new SignInRequiredError({ msg: t('request.notLoggedIn') })
}

export const getTokenHeader = (): Record<string, string> => (token.value ? { [config.TOKENNAME]: token.value } : {})

/** What every call carries: the signed app header, its moment and the language. */
export const getCommonHeaders = () => ({ ...createSignedHeaders(), 'CH-X-Language': storage.getItem('locale') || '' })
