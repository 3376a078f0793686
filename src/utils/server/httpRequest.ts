import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isAborted, parseBody, send, upload } from '@/platform/http'
import { sendWithClockCorrection } from './clock'
import type { AnySchema, Infer } from './read'
import {
  getNoResponseMessage,
  readEnvelope,
  toQueryString,
  readWith,
  getTokenHeader,
  isSignInRequired,
} from './serverCall'
import { storage } from '@/utils/storage/cache'
import { checkLogin, clearRejectedToken, getUserAbortSignal } from './session'
import { encryptData, createAppDataHeaders } from './signedHeader'

interface RequestConfig<R extends AnySchema = AnySchema> {
  /** Validates and converts the whole body, including `code`. */
  schema?: R
  /** A full URL, or a path that is appended to `baseURL`, such as "/api/front/…". */
  url: string
  method?: string
  data?: object | FormData
  timeout?: number
  /** Only suppresses the warning that nobody is signed in. */
  noAuth?: boolean
  /** These headers replace all generated ones. */
  customHeaders?: Record<string, string>
}

type Options<R extends AnySchema = AnySchema> = Partial<RequestConfig<R>>

/**
 * A second HTTP client, used for the food scanner's history. Every response with status 200 succeeds, whatever its
 * `code`.
 */
export const httpRequest = {
  baseURL: config.HTTP_REQUEST_URL,

  encryptData,

  generateAuthHeaders: (): Record<string, string> => ({
    ...createAppDataHeaders(),
    'CH-X-Language': storage.getItem('locale') || 'en',
    'Content-Type': 'application/json',
    ...getTokenHeader(),
  }),

  async request<R extends AnySchema>({
    url,
    method = 'POST',
    data,
    timeout = 30_000,
    noAuth,
    customHeaders,
    schema,
  }: RequestConfig<R>): Promise<Infer<R>> {
    if (!noAuth && !checkLogin()) console.warn('[HTTP] Sent without a sign-in:', url)
    const isForm = data instanceof FormData
    let sentToken = ''
    const signals = [getUserAbortSignal()]
    const sendRequest = () => {
      const headers = { ...(customHeaders ?? httpRequest.generateAuthHeaders()) }
      if (isForm) delete headers['Content-Type']
      sentToken = headers[config.TOKENNAME] ?? ''
      return send({
        method,
        url: url.startsWith('http') ? url : httpRequest.baseURL + url,
        headers,
        body: isForm ? data : data && JSON.stringify(data),
        timeout,
        signals,
      })
    }
    const response = await sendWithClockCorrection(sendRequest, ({ status }) => status !== 200).catch(error => {
      if (isAborted(error)) throw error
      throw new Error(getNoResponseMessage(error), { cause: error })
    })
    if (isSignInRequired(response.body)) clearRejectedToken(sentToken, true)
    if (response.status === 200) return readWith(schema, response.body)
    throw new Error(`HTTP ${response.status}: ${readEnvelope(response.body).message || t('request.refused')}`)
  },

  async imageAnalyze(
    image: string,
    {
      analyzeType = 'halal',
      quality = 'high',
      timeout = 60_000,
      noAuth,
    }: Options & { analyzeType?: string; quality?: string } = {},
  ) {
    if (!config.HALAL_ANALYZE_URL) throw new Error('HALAL_ANALYZE_URL is not set')
    return httpRequest.request({
      url: config.HALAL_ANALYZE_URL,
      data: { image, analyze_type: analyzeType, quality },
      timeout,
      noAuth,
    })
  },

  async analyzeHalalImage(image: File, language = 'en'): Promise<unknown> {
    const form = new FormData()
    form.append('language', language)
    form.append('image', image, image.name)
    const url = `${httpRequest.baseURL}/api/front/halal/v2/analyze`
    const sendRequest = () => {
      const { 'Content-Type': _, ...headers } = httpRequest.generateAuthHeaders()
      return upload({ url, headers, form, timeout: 60_000 })
    }
    const response = await sendWithClockCorrection(sendRequest, ({ status }) => status !== 200).catch(error =>
      console.error('[HTTP] Upload failed:', error),
    )
    if (!response) return httpRequest.analyzeHalalImageBase64()
    const body = parseBody(response.text)
    if (typeof body === 'string') throw new Error(t('request.unreadable'))
    return body
  },

  async analyzeHalalImageBase64(): Promise<never> {
    throw new Error(t('request.uploadInstead'))
  },

  async convertImageToBase64(): Promise<never> {
    throw new Error(t('request.noBase64'))
  },

  post: <R extends AnySchema>(url: string, data?: object, options?: Options<R>) =>
    httpRequest.request({ url, method: 'POST', data, ...options }),

  get: <R extends AnySchema>(url: string, query?: object, options?: Options<R>) =>
    httpRequest.request({
      url: query ? `${url}${url.includes('?') ? '&' : '?'}${toQueryString(query)}` : url,
      method: 'GET',
      ...options,
    }),
}
