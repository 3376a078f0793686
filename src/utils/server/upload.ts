import { t } from '@/locale/translator'
import { isAborted, isTimeout, waitForLastUpload, parseBody, upload } from '@/platform/http'
import { getSystemInfo } from '@/platform/system'
import { sendWithClockCorrection } from './clock'
import { NoResponseError, RefusedError } from './errors'
import type { AnyReader } from './read'
import { buildApiUrl, getCommonHeaders, readEnvelope, getNoResponseMessage, readWith, requireSignIn, getTokenHeader, isSignInRequired, type Envelope } from './serverCall'
import { clearRejectedToken, token, getUserAbortSignal } from './session'

export interface UploadOptions<R extends AnyReader = AnyReader> {
  /** As for every call: makes of `data` what its type promises. */
  read?: R
  /** No sign-in is asked for, and none is sent. */
  noAuth?: boolean
  /** The upload succeeds whatever the `code` of its reply. */
  noVerify?: boolean
  /** The form part that carries the file. */
  fileField?: string
  /** Hears the share already sent, in percent. */
  onProgress?: (event: { progress: number }) => void
  /** Gives the upload up: it fails with an abort that no screen shows. */
  signal?: AbortSignal
  /** The same for every attempt to send one picture, also when a smaller copy goes out. */
  retryKey?: string
}

const UPLOAD_TIMEOUT_MS = 60_000

type Headers = Record<string, string>

const isTaken = (body: unknown) => [0, 200].includes((body as Envelope | null)?.code ?? -1)

const slow = new WeakSet<File>()
/** The line was too slow for it: only a smaller copy may arrive. */
export const hasTimedOut = (file: File) => slow.has(file)

let last: Promise<unknown> = Promise.resolve()

/** Files that share the line all arrive late: each has it to itself, and its time begins with its turn. */
async function inTurn<T>(signals: readonly (AbortSignal | undefined)[], send: () => Promise<T>) {
  const before = last
  const turn = new AbortController()
  let leave = () => {}
  last = new Promise<void>(resolve => (leave = resolve))
  try {
    await new Promise<void>((resolve, reject) => {
      void before.then(() => resolve())
      for (const signal of signals) signal?.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError')), { signal: turn.signal })
    })
    return await send()
  } finally {
    turn.abort()
    void before.then(waitForLastUpload).then(leave)
  }
}

/** One file as a multipart form. The two forms in use differ in the file's part and in a few headers. It fails as `call` does. */
const uploader =
  (filePart: string, ownHeaders: () => Headers) =>
  async <R extends AnyReader>(path: string, file: File, fields: object = {}, options: UploadOptions<R> & { extraHeader?: Headers } = {}) => {
    if (!options.noAuth) requireSignIn()
    const sent = options.noAuth ? '' : token.value
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) if (value !== undefined && value !== null) form.append(name, String(value))
    form.append(options.fileField ?? filePart, file, file.name)

    const signals = [options.signal, getUserAbortSignal()]
    const ask = () =>
      upload({
        url: buildApiUrl(path),
        headers: { ...getCommonHeaders(), ...ownHeaders(), ...options.extraHeader, ...(options.noAuth ? {} : getTokenHeader()) },
        form,
        timeout: UPLOAD_TIMEOUT_MS,
        onProgress: options.onProgress,
        signals,
      })
    const reply = await inTurn(signals, () => sendWithClockCorrection(ask, ({ text }) => !isTaken(parseBody(text)))).catch(error => {
      if (isTimeout(error)) slow.add(file)
      throw isAborted(error) ? error : new NoResponseError(getNoResponseMessage(error), { cause: error })
    })
    // a server that broke down, or one behind a gateway, may have kept the file
    if (reply.status !== 200) throw new (reply.status < 500 ? RefusedError : NoResponseError)(`${t('request.httpError')} ${reply.status}`)
    const body = parseEnvelope(reply.text)
    if (options.noVerify || isTaken(body)) return { ...body, data: readWith(options.read, body.data) }
    // the screen that was left without its user says so itself
    if (isSignInRequired(body)) clearRejectedToken(sent, true)
    throw new RefusedError(body.msg || body.message || t('request.unknownError'))
  }

function parseEnvelope(text: string): Envelope {
  try {
    return readEnvelope(JSON.parse(text))
  } catch {
    throw new NoResponseError(t('request.parseError'))
  }
}

/** Sends one photo in the part "files"; trade, scanner and recogniser screens use `uploadLocalized`. */
export const uploadFile = uploader('files', () => ({ 'X-Time-Zone': Intl.DateTimeFormat().resolvedOptions().timeZone }))

/** Sends one photo in the part "file", with the phone's language. */
export const uploadLocalized = uploader('file', () => ({ 'Accept-Language': getSystemInfo().language }))
