/**
 * Requests and uploads. On phones Capacitor carries both natively under the same browser interfaces
 * (`CapacitorHttp` in capacitor.config.json), so the backend need not allow the web view's origin.
 */
import { isPhone } from './system'

interface Limits {
  timeout: number
  /** The first of them that fires gives the call up. */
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
  /** When the server answered. Browsers hide it from other origins. */
  date?: number
  /** Decoded when it is JSON, else the text as it came. */
  body: unknown
}

export const isTimeout = (error: unknown) => error instanceof DOMException && error.name === 'TimeoutError'
export const isAborted = (error: unknown) => error instanceof DOMException && error.name === 'AbortError'

export const parseBody = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

const moment = (date: string | null) => (date && Date.parse(date)) || undefined

/** One call until its answer, its time-out or its caller's change of mind, whichever comes first. */
const untilEnd = <T>({ timeout, signals = [] }: Limits, start: (call: AbortSignal) => Promise<T>) =>
  new Promise<T>((resolve, reject) => {
    const call = new AbortController()
    // the phones' native road hears neither signals nor time-outs: its late answer finds the promise settled
    const stop = (reason: DOMException) => {
      reject(reason)
      call.abort()
    }
    const givenUp = () => stop(new DOMException('Aborted', 'AbortError'))
    if (signals.some(signal => signal?.aborted)) return givenUp()
    const timer = setTimeout(() => stop(new DOMException('Timed out', 'TimeoutError')), timeout)
    for (const signal of signals) signal?.addEventListener('abort', givenUp)
    void start(call.signal)
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer)
        for (const signal of signals) signal?.removeEventListener('abort', givenUp)
      })
  })

export const send = ({ method, url, headers, body, ...limits }: HttpRequest) =>
  untilEnd(limits, async (signal): Promise<HttpReply> => {
    // an answer that was kept would tell an old time
    const reply = await fetch(url, { method, headers, body, signal, cache: 'no-store' })
    return { status: reply.status, date: moment(reply.headers.get('date')), body: parseBody(await reply.text()) }
  })

export interface Upload extends Limits {
  url: string
  headers: Record<string, string>
  form: FormData
  /** Hears the share already sent, in percent. The phones' native road reports none. */
  onProgress?: (event: { progress: number }) => void
}

/** An upload that is given up goes on for so long at the most. */
const ABORTED_UPLOAD_TIMEOUT_MS = 120_000

let line: Promise<unknown> = Promise.resolve()
/** Settles once the last upload has left the line. Phones go on with one that was given up, and tell nobody. */
export const waitForLastUpload = () => line

/** A multipart upload; it answers with the text of the reply. */
export const upload = ({ url, headers, form, onProgress, ...limits }: Upload) =>
  untilEnd(
    limits,
    signal =>
      new Promise<Pick<HttpReply, 'status' | 'date'> & { text: string }>((resolve, reject) => {
        const call = new XMLHttpRequest()
        call.open('POST', url)
        for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
        if (onProgress) {
          call.upload.onprogress = ({ loaded, total }) => onProgress({ progress: total ? Math.floor((loaded / total) * 100) : 0 })
        }
        // Android's road knows the name as servers write it, that of iPhones in small letters
        call.onload = () => resolve({ status: call.status, date: moment(call.getResponseHeader('Date') ?? call.getResponseHeader('date')), text: call.responseText })
        call.onerror = call.onabort = () => reject(new Error())
        line = new Promise<void>(left => {
          call.onloadend = () => left()
          signal.addEventListener('abort', () => {
            // a phone would only stop listening, and nobody would hear of the end
            if (isPhone) setTimeout(left, ABORTED_UPLOAD_TIMEOUT_MS)
            else call.abort()
          })
        })
        call.send(form)
      }),
  )
