/**
 * Requests and uploads. On phones, Capacitor sends both natively through the same browser interfaces (`CapacitorHttp`
 * in capacitor.config.json), so the backend does not need to allow the web view's origin.
 */
import { isPhone } from './system'

interface Limits {
  timeout: number
  /** Any of these signals aborts the request. */
  signals?: readonly (AbortSignal | undefined)[]
}

export interface HttpRequest extends Limits {
  method: string
  url: string
  headers: Record<string, string>
  body?: string | FormData
}

export interface HttpReply {
  status: number
  /** When the server responded. Browsers hide it for other origins. */
  date?: number
  /** Parsed if it is JSON, otherwise the text. */
  body: unknown
}

export const isTimeout = (error: unknown) => error instanceof DOMException && error.name === 'TimeoutError'
/** Aborted by the user, or replaced by a newer request: no message is shown. */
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
const runWithLimits = <T>({ timeout, signals = [] }: Limits, start: (call: AbortSignal) => Promise<T>) =>
  new Promise<T>((resolve, reject) => {
    const call = new AbortController()
    // native requests on phones ignore signals and timeouts: their late responses are ignored
    const stop = (reason: DOMException) => {
      reject(reason)
      call.abort()
    }
    const abort = () => stop(new DOMException('Aborted', 'AbortError'))
    if (signals.some(signal => signal?.aborted)) return abort()
    const timer = setTimeout(() => stop(new DOMException('Timed out', 'TimeoutError')), timeout)
    for (const signal of signals) signal?.addEventListener('abort', abort)
    void start(call.signal)
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer)
        for (const signal of signals) signal?.removeEventListener('abort', abort)
      })
  })

export const send = ({ method, url, headers, body, ...limits }: HttpRequest) =>
  runWithLimits(limits, async (signal): Promise<HttpReply> => {
    // a cached response would have an old date, which is used to correct the clock
    const reply = await fetch(url, { method, headers, body, signal, cache: 'no-store' })
    return { status: reply.status, date: parseDate(reply.headers.get('date')), body: parseBody(await reply.text()) }
  })

export interface Upload extends Limits {
  url: string
  headers: Record<string, string>
  form: FormData
  /** Called with the percentage already sent. Not supported by native uploads on phones. */
  onProgress?: (event: { progress: number }) => void
}

/** How long an aborted upload may continue on phones. */
const ABORTED_UPLOAD_TIMEOUT_MS = 120_000

let lastUpload: Promise<unknown> = Promise.resolve()
/** Resolves when the last upload has ended. Phones continue aborted uploads without reporting their end. */
export const waitForLastUpload = () => lastUpload

/** Sends a multipart form and resolves with the response as text. */
export const upload = ({ url, headers, form, onProgress, ...limits }: Upload) =>
  runWithLimits(
    limits,
    signal =>
      new Promise<Pick<HttpReply, 'status' | 'date'> & { text: string }>((resolve, reject) => {
        const call = new XMLHttpRequest()
        call.open('POST', url)
        for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
        if (onProgress) {
          call.upload.onprogress = ({ loaded, total }) => onProgress({ progress: total ? Math.floor((loaded / total) * 100) : 0 })
        }
        // native uploads return the header name as sent by the server on Android, and in lower case on iPhones
        call.onload = () => resolve({ status: call.status, date: parseDate(call.getResponseHeader('Date') ?? call.getResponseHeader('date')), text: call.responseText })
        call.onerror = call.onabort = () => reject(new Error())
        lastUpload = new Promise<void>(endUpload => {
          call.onloadend = () => endUpload()
          signal.addEventListener('abort', () => {
            // on phones, `abort` does not stop the upload, and its end would not be reported
            if (isPhone) setTimeout(endUpload, ABORTED_UPLOAD_TIMEOUT_MS)
            else call.abort()
          })
        })
        call.send(form)
      }),
  )
