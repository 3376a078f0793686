/**
 * Requests and uploads. On phones Capacitor carries both natively under the same browser interfaces
 * (`CapacitorHttp` in capacitor.config.json), so the backend need not allow the web view's origin.
 */
export interface HttpRequest {
  method: string
  url: string
  headers: Record<string, string>
  body?: string | FormData
  timeout: number
  signal?: AbortSignal
}

export interface HttpReply {
  status: number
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

export const send = ({ method, url, headers, body, timeout, signal }: HttpRequest) =>
  new Promise<HttpReply>((resolve, reject) => {
    const call = new AbortController()
    // the native road does not hear signals: its late answer finds the promise settled
    const stop = (reason: unknown) => {
      reject(reason)
      call.abort()
    }
    const aborted = () => stop(new DOMException('Aborted', 'AbortError'))
    if (signal?.aborted) return aborted()
    const timer = setTimeout(() => stop(new DOMException('Timed out', 'TimeoutError')), timeout)
    signal?.addEventListener('abort', aborted)
    fetch(url, { method, headers, body, signal: call.signal })
      .then(async reply => resolve({ status: reply.status, body: parseBody(await reply.text()) }))
      .catch(reject)
      .finally(() => {
        clearTimeout(timer)
        signal?.removeEventListener('abort', aborted)
      })
  })

export interface Upload {
  url: string
  headers: Record<string, string>
  form: FormData
  timeout: number
  onProgress?: (event: { progress: number }) => void
}

/** A multipart upload with its progress in percent; it answers with the text of the reply. */
export const upload = ({ url, headers, form, timeout, onProgress }: Upload) =>
  new Promise<{ status: number; text: string }>((resolve, reject) => {
    const call = new XMLHttpRequest()
    call.open('POST', url)
    call.timeout = timeout
    for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
    if (onProgress) {
      call.upload.onprogress = ({ loaded, total }) => onProgress({ progress: total ? Math.floor((loaded / total) * 100) : 0 })
    }
    call.onload = () => resolve({ status: call.status, text: call.responseText })
    call.onerror = call.ontimeout = call.onabort = () => reject(new Error())
    call.send(form)
  })
