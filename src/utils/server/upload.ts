import { t } from '@/locale/translator'
import { isAborted, isTimeout, waitForLastUpload, parseBody, upload } from '@/platform/http'
import { isOnline } from '@/platform/network'
import { getSystemInfo } from '@/platform/system'
import { compressForSlowNetwork } from '@/utils/form/compressImage'
import { sendWithClockCorrection } from './clock'
import { NoResponseError, NotSentError, RefusedError } from './errors'
import type { AnySchema } from './read'
import {
  buildApiUrl,
  getCommonHeaders,
  readEnvelope,
  getNoResponseMessage,
  readWith,
  requireSignIn,
  getTokenHeader,
  isSignInRequired,
  type Envelope,
} from './serverCall'
import { clearRejectedToken, token, getUserAbortSignal } from './session'

export interface UploadOptions<R extends AnySchema = AnySchema> {
  /** Validates and converts `data`, as in `RequestOptions`. */
  schema?: R
  /** Neither requires a sign-in nor sends the token. */
  noAuth?: boolean
  /** Accepts any `code` in the response. */
  noVerify?: boolean
  /** Name of the form field that contains the file. */
  fileField?: string
  /** Called with the percentage already sent. */
  onProgress?: (event: { progress: number }) => void
  /** Aborts the upload; screens show no message for that. */
  signal?: AbortSignal
}

const UPLOAD_TIMEOUT_MS = 60_000

type Headers = Record<string, string>

const isAccepted = (body: unknown) => [0, 200].includes((body as Envelope | null)?.code ?? -1)

/** Files whose upload has timed out: only a smaller copy may succeed. */
const timedOutFiles = new WeakSet<File>()

let lastUpload: Promise<unknown> = Promise.resolve()

/** Uploads one file at a time: parallel uploads would all be slow. The timeout starts when the upload does. */
async function runInTurn<T>(signals: readonly (AbortSignal | undefined)[], send: () => Promise<T>) {
  const previousUpload = lastUpload
  const turn = new AbortController()
  let endTurn = () => {}
  lastUpload = new Promise<void>(resolve => (endTurn = resolve))
  try {
    await new Promise<void>((resolve, reject) => {
      void previousUpload.then(() => resolve())
      for (const signal of signals)
        signal?.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError')), {
          signal: turn.signal,
        })
    })
    return await send()
  } finally {
    turn.abort()
    void previousUpload.then(waitForLastUpload).then(endTurn)
  }
}

/**
 * Creates a function that uploads a file as a multipart form. The two variants differ in the file's field name and in
 * one header. Fails like `sendToBackend`, but with a `RefusedError` if the server rejects the token.
 */
const createUploader =
  (filePart: string, getOwnHeaders: () => Headers) =>
  async <R extends AnySchema>(
    path: string,
    file: File,
    fields: object = {},
    options: UploadOptions<R> & { extraHeader?: Headers } = {},
  ) => {
    if (!options.noAuth) requireSignIn()
    const sentToken = options.noAuth ? '' : token.value
    const signals = [options.signal, getUserAbortSignal()]
    // always a copy of the original, so that a picture does not lose more with each attempt
    const sentFile = timedOutFiles.has(file) ? await compressForSlowNetwork(file) : file
    const form = new FormData()
    for (const [name, value] of Object.entries(fields))
      if (value !== undefined && value !== null) form.append(name, String(value))
    form.append(options.fileField ?? filePart, sentFile, sentFile.name)

    const sendForm = () =>
      upload({
        url: buildApiUrl(path),
        headers: {
          ...getCommonHeaders(),
          ...getOwnHeaders(),
          ...options.extraHeader,
          ...(options.noAuth ? {} : getTokenHeader()),
        },
        form,
        timeout: UPLOAD_TIMEOUT_MS,
        onProgress: options.onProgress,
        signals,
      })
    let hadNetwork = true
    const response = await runInTurn(signals, () => {
      hadNetwork = isOnline()
      return sendWithClockCorrection(sendForm, ({ text }) => !isAccepted(parseBody(text)))
    }).catch(error => {
      if (isAborted(error)) throw error
      if (isTimeout(error)) timedOutFiles.add(file)
      const ErrorType = hadNetwork || isTimeout(error) ? NoResponseError : NotSentError
      throw new ErrorType(getNoResponseMessage(error), { cause: error })
    })
    // after a server or gateway error, the file may have been stored
    if (response.status !== 200)
      throw new (response.status < 500 ? RefusedError : NoResponseError)(`${t('request.httpError')} ${response.status}`)
    const body = parseEnvelope(response.text)
    if (options.noVerify || isAccepted(body)) return { ...body, data: readWith(options.schema, body.data) }
    // does not open the sign-in screen: a screen that requires signing in shows `SignInPrompt` by itself
    if (isSignInRequired(body)) clearRejectedToken(sentToken, true)
    throw new RefusedError(body.msg || body.message || t('request.unknownError'))
  }

function parseEnvelope(text: string): Envelope {
  try {
    return readEnvelope(JSON.parse(text))
  } catch {
    throw new NoResponseError(t('request.parseError'))
  }
}

/** Uploads a file, by default in the form field "files", with the phone's time zone. */
export const uploadFile = createUploader('files', () => ({
  'X-Time-Zone': Intl.DateTimeFormat().resolvedOptions().timeZone,
}))

/** Uploads a file, by default in the form field "file", with the phone's language. */
export const uploadLocalized = createUploader('file', () => ({ 'Accept-Language': getSystemInfo().language }))
