/**
 * Requests and uploads. On phones, Capacitor sends both natively through the same browser interfaces (`CapacitorHttp`
 * in capacitor.config.json), so the backend does not need to allow the web view's origin.
 */
import { isNativeApp } from './system'

interface RequestLimits {
  /** In milliseconds. */
  timeout: number
  /** Any of these signals aborts the request. */
  signals?: readonly (AbortSignal | undefined)[]
}

export interface HttpRequest extends RequestLimits {
  method: string
  url: string
  headers: Record<string, string>
  body?: string | FormData
}

export interface HttpResponse {
  status: number
  /** When the server responded, by its own clock, in milliseconds. Browsers hide it for other origins. */
  date?: number
  /** Parsed if it is JSON, otherwise the text. */
  body: unknown
}

/** Whether a request has timed out. */
export const isTimeout = (error: unknown) => error instanceof DOMException && error.name === 'TimeoutError'
/**
 * Whether a request was aborted, for example because its page was closed, a newer request replaced it or another user
 * signed in. This is not shown as an error.
 */
export const isAborted = (error: unknown) => error instanceof DOMException && error.name === 'AbortError'

export const parseBody = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

const parseDate = (date: string | null) => (date && Date.parse(date)) || undefined

/** Runs a request until it ends, times out or is aborted. */
const runWithLimits = <T>(
  { timeout, signals = [] }: RequestLimits,
  startRequest: (signal: AbortSignal) => Promise<T>,
) =>
  new Promise<T>((resolve, reject) => {
    const controller = new AbortController()
    // native requests on phones ignore signals and timeouts: their late responses are ignored
    const stop = (reason: DOMException) => {
      reject(reason)
      controller.abort()
    }
    const abort = () => stop(new DOMException('Aborted', 'AbortError'))
    if (signals.some(signal => signal?.aborted)) return abort()
    const timer = setTimeout(() => stop(new DOMException('Timed out', 'TimeoutError')), timeout)
    for (const signal of signals) signal?.addEventListener('abort', abort)
    void startRequest(controller.signal)
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer)
        for (const signal of signals) signal?.removeEventListener('abort', abort)
      })
  })

/** Sends a request. Resolves with the response, whatever its status; rejects if there is none. */
export const send = ({ method, url, headers, body, ...limits }: HttpRequest) =>
  runWithLimits(limits, async (signal): Promise<HttpResponse> => {
    // a cached response would have an old date, which is used to correct the clock
    const response = await fetch(url, { method, headers, body, signal, cache: 'no-store' })
    return {
      status: response.status,
      date: parseDate(response.headers.get('date')),
      body: parseBody(await response.text()),
    }
  })

export interface UploadRequest extends RequestLimits {
  url: string
  headers: Record<string, string>
  form: FormData
  /** Called with the percentage already sent. Not supported by native uploads on phones. */
  onProgress?: (event: { progress: number }) => void
}

/** After this time, an aborted upload on a phone counts as ended: phones continue it, but do not report its end. */
const ABORTED_UPLOAD_TIMEOUT_MS = 120_000

let lastUpload: Promise<unknown> = Promise.resolve()
/** Resolves when the last upload has ended, whether it succeeded, failed or was aborted. */
export const waitForLastUpload = () => lastUpload

/** Sends a multipart form and resolves with the response as text. */
export const upload = ({ url, headers, form, onProgress, ...limits }: UploadRequest) =>
  runWithLimits(
    limits,
    signal =>
      new Promise<Pick<HttpResponse, 'status' | 'date'> & { text: string }>((resolve, reject) => {
        const request = new XMLHttpRequest()
        request.open('POST', url)
        for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
        if (onProgress) {
          request.upload.onprogress = ({ loaded, total }) =>
            onProgress({ progress: total ? Math.floor((loaded / total) * 100) : 0 })
        }
        // native uploads return the header name as sent by the server on Android, and in lower case on iPhones
        request.onload = () =>
          resolve({
            status: request.status,
            date: parseDate(request.getResponseHeader('Date') ?? request.getResponseHeader('date')),
            text: request.responseText,
          })
        request.onerror = request.onabort = () => reject(new Error())
        lastUpload = new Promise<void>(endUpload => {
          request.onloadend = () => endUpload()
          signal.addEventListener('abort', () => {
            // on phones, `abort` does not stop the upload, and its end would not be reported
            if (isNativeApp) setTimeout(endUpload, ABORTED_UPLOAD_TIMEOUT_MS)
            else request.abort()
          })
        })
        request.send(form)
      }),
  )
