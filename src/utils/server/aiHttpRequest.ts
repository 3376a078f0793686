import { t, translator } from '@/locale/translator'
import { isAborted, send, type HttpResponse } from '@/platform/http'
import { Cache, locationCache } from '@/utils/storage/cache'
import { aiTravelConfig } from './aiTravelConfig'
import { createUserChangedError, NoResponseError, RefusedError } from './errors'
import { nonBlankText, flag, number, record, text, type AnySchema, type Infer, type Schema } from './read'
import { isGatewayError, getNoResponseMessage, readWith, addQuery } from './serverCall'
import { getUserAbortSignal } from './session'

export interface AiRequestOptions<R extends AnySchema = AnySchema> {
  /** Validates and converts the whole response body; see `responseSchema`. */
  schema?: R
  /** These headers replace generated ones of the same name, except the token. */
  headers?: Record<string, string>
  /** Does not request a missing token first. If the service then responds with 401, one is requested nevertheless. */
  skipTokenEnsure?: boolean
  signal?: AbortSignal
}

const REQUEST_TIMEOUT_MS = 60_000
const { endpoints, tokenManager } = aiTravelConfig

/**
 * Creates a schema for the service's responses, whose `data` has the given schema. `success` may be false although the
 * HTTP status is 200.
 */
export const responseSchema = <T>(data: Schema<T>) => record({}, { success: flag, message: text, data })

/**
 * Returns the `data` of a successful response. Otherwise throws an error with the service's message, or with
 * `fallbackMessage`.
 */
export async function requireSuccess<T>(
  call: Promise<{ success?: boolean; message?: string; data?: T }>,
  fallbackMessage = t('commons.loadingFailed'),
): Promise<{ data: T }> {
  const { success, message, data } = await call
  if (success === false) throw new RefusedError(message || fallbackMessage)
  if (!success || data === undefined) throw new NoResponseError(fallbackMessage)
  return { data }
}

const parseJson = (json: string): unknown => {
  try {
    return JSON.parse(json)
  } catch {
    return undefined
  }
}

/** Reads a user id, which older versions of the app stored in many forms. Returns an empty text if there is none. */
export function normalizeUid(value: unknown): string {
  if (typeof value === 'number') return Number.isNaN(value) ? '' : String(value)
  if (typeof value === 'string') {
    const id = value.trim()
    if (/^(\{.*\}|\[.*\]|".*")$/s.test(id)) return normalizeUid(parseJson(id))
    return /^(null|undefined)$/.test(id) ? '' : id
  }
  if (Array.isArray(value)) return normalizeUid(value[0])
  if (typeof value !== 'object' || value === null) return ''
  const field = ['uid', 'userId', 'id', 'data', 'value'].find(name => name in value)
  return field ? normalizeUid((value as Record<string, unknown>)[field]) : ''
}

const getCurrentUser = () => (Cache.get('USER_INFO') ?? {}) as Record<string, unknown>

const getCurrentUid = () => normalizeUid(Cache.get('UID')) || normalizeUid(getCurrentUser())

/** Returns the user's data in plain ASCII: browsers refuse headers with names such as محمد or 小明. */
function createUserInfoHeader() {
  const user = getCurrentUser()
  const getFirstValue = (...names: string[]) => names.map(name => text(user[name])).find(Boolean) ?? ''
  const info = {
    uid: ['uid', 'id', 'userId'].map(name => normalizeUid(user[name])).find(Boolean) ?? getCurrentUid(),
    nickname: getFirstValue('nickname', 'real_name'),
    email: getFirstValue('email'),
    phone: getFirstValue('phone', 'mobile'),
  }
  return JSON.stringify(info).replace(
    /[\u007f-\uffff]/g,
    letter => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
}

function createIdentityHeaders(): Record<string, string> {
  const uid = getCurrentUid()
  return {
    'Content-Type': 'application/json',
    appid: 'tesmira-mobile-app',
    ...(uid && { uid }),
    userInfo: createUserInfoHeader(),
  }
}

/** Returns the last known position as "longitude,latitude". Does not request a new one. */
function getLastLocation() {
  const location = locationCache.isLocationExpired() ? undefined : locationCache.getCachedLocation()
  return location ? `${location.longitude},${location.latitude}` : ''
}

/** @public */
export function buildHeaders(extra: Record<string, string> = {}): Record<string, string> {
  const token = tokenManager.get()
  return {
    ...createIdentityHeaders(),
    lang: translator.locale,
    location: getLastLocation(),
    ...extra,
    ...(token && { 'travel-auth': `Bearer ${token}` }),
  }
}

interface HttpCall {
  method: string
  url: string
  headers: Record<string, string>
  data?: object
  signals?: readonly (AbortSignal | undefined)[]
}

const sendRequest = ({ method, url, headers, data, signals }: HttpCall) =>
  send({
    method,
    url: url.startsWith('http') ? url : aiTravelConfig.baseUrl + url,
    headers,
    body: data && JSON.stringify(data),
    timeout: REQUEST_TIMEOUT_MS,
    signals,
  }).catch(error => {
    throw isAborted(error) ? error : new NoResponseError(getNoResponseMessage(error), { cause: error })
  })

/**
 * Creates the error for an unsuccessful response. A gateway's message is in English and does not say whether the
 * request was carried out.
 */
function createResponseError({ status, body }: HttpResponse) {
  const { success, message } = record({}, { success: flag, message: text })(body) ?? {}
  if (success === undefined || isGatewayError(status))
    return new NoResponseError(t(status === 504 ? 'request.timeout' : 'commons.networkException'))
  return new RefusedError(message || t('errors.default'))
}

const tokenResponseSchema = responseSchema(record({ token: nonBlankText }, { expiresAt: number }))

/** Requests a token without storing it. */
export async function generateTravelToken() {
  const uid = getCurrentUid()
  if (!uid) throw new Error('UID not found')
  const response = await sendRequest({
    method: 'POST',
    url: endpoints.generateTravelToken,
    headers: createIdentityHeaders(),
    data: { uid },
  })
  if (response.status !== 200) throw createResponseError(response)
  return readWith(tokenResponseSchema, response.body)
}

async function issueToken(uid: string) {
  try {
    const { data } = await requireSuccess(generateTravelToken(), t('errors.default'))
    // the user has changed meanwhile
    if (getCurrentUid() !== uid) throw createUserChangedError()
    tokenManager.save(data.token, data.expiresAt)
  } catch (error) {
    console.error('[AI-Travel Auth] Failed to ensure travel-auth token:', error)
    if (getCurrentUid() === uid) tokenManager.clear()
    throw error
  }
}

/** The token request in progress, shared by all requests of one user. */
let tokenRequest: { uid: string; issue: Promise<void> } | undefined

async function ensureTravelToken() {
  const uid = getCurrentUid()
  if (!uid || tokenManager.get()) return
  if (tokenRequest?.uid !== uid) {
    const newRequest = {
      uid,
      issue: issueToken(uid).finally(() => tokenRequest === newRequest && (tokenRequest = undefined)),
    }
    tokenRequest = newRequest
  }
  await tokenRequest!.issue
}

/** Sends a request to the AI-travel service. Resolves with the whole response body, converted by `schema`. @public */
export async function request<R extends AnySchema>(
  url: string,
  method = 'GET',
  data?: object,
  { schema, headers, skipTokenEnsure, signal }: AiRequestOptions<R> = {},
): Promise<Infer<R>> {
  const uid = getCurrentUid()
  const signals = [signal, getUserAbortSignal()]
  const sendWithToken = () => sendRequest({ method, url, headers: buildHeaders(headers), data, signals })
  // without a token, the service still returns public data
  if (!skipTokenEnsure) await ensureTravelToken().catch(() => {})
  let response = await sendWithToken()
  if (response.status === 401) {
    if (uid) await issueToken(uid)
    response = await sendWithToken()
  }
  if (response.status !== 200) throw createResponseError(response)
  return readWith(schema, response.body)
}

type Query = Record<string, string | number | undefined | null>

const createMethod =
  (method: string) =>
  <R extends AnySchema>(url: string, data?: object, options?: AiRequestOptions<R>) =>
    request(url, method, data, options)

/** Client of the AI-travel service. The functions in `api/` use `aiTravel`, which also handles lost responses. */
export const aiHttpRequest = {
  /** Fields without a value, or with an empty one, are left out. */
  get: <R extends AnySchema>(url: string, params: Query = {}, options?: AiRequestOptions<R>) =>
    request(
      addQuery(url, Object.fromEntries(Object.entries(params).filter(([, value]) => value !== ''))),
      'GET',
      undefined,
      options,
    ),
  post: createMethod('POST'),
  put: createMethod('PUT'),
  delete: createMethod('DELETE'),
  request,
  buildHeaders,
  generateTravelToken,
  getTravelAuthToken: tokenManager.get,
  config: aiTravelConfig,
}
