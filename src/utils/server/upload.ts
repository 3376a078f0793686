import { t } from '@/locale/translator'
import { isAborted, isTimeout, lineIsFree, parseBody, upload } from '@/platform/http'
import { systemInfo } from '@/platform/system'
import { inServerTime } from './clock'
import type { AnyReader } from './read'
import { apiAddress, commonHeaders, envelopeOf, noAnswerText, readWith, refuseWithoutSignIn, tokenHeader, wantsNewSignIn, type Envelope } from './serverCall'
import { byOneUser, signInRefused, token } from './session'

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
}

const TIME_OUT = 60_000

type Headers = Record<string, string>

const isTaken = (body: unknown) => [0, 200].includes((body as Envelope | null)?.code ?? -1)

const slow = new WeakSet<File>()
/** The line was too slow for it: only a smaller copy may arrive. */
export const wasTooSlow = (file: File) => slow.has(file)

let last: Promise<unknown> = Promise.resolve()

/** Files that share the line all arrive late: each has it to itself, and its time begins with its turn. */
async function inTurn<T>(signal: AbortSignal | undefined, send: () => Promise<T>) {
  const before = last
  let leave = () => {}
  last = new Promise<void>(resolve => (leave = resolve))
  try {
    await new Promise<void>((resolve, reject) => {
      void before.then(() => resolve())
      signal?.addEventListener('abort', () => reject(new DOMException('Aborted', 'AbortError')))
    })
    return await send()
  } finally {
    void before.then(lineIsFree).then(leave)
  }
}

/** One file as a multipart form. The two forms in use differ in the file's part and in a few headers. */
export const uploader =
  (filePart: string, ownHeaders: () => Headers) =>
  async <R extends AnyReader>(path: string, file: File, fields: object = {}, options: UploadOptions<R> & { extraHeader?: Headers } = {}) => {
    if (!options.noAuth) refuseWithoutSignIn()
    const sent = options.noAuth ? '' : token.value
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) if (value !== undefined && value !== null) form.append(name, String(value))
    form.append(options.fileField ?? filePart, file, file.name)

    const checkUser = byOneUser()
    const ask = () => {
      checkUser()
      return upload({
        url: apiAddress(path),
        headers: { ...commonHeaders(), ...ownHeaders(), ...options.extraHeader, ...(options.noAuth ? {} : tokenHeader()) },
        form,
        timeout: TIME_OUT,
        onProgress: options.onProgress,
        signal: options.signal,
      })
    }
    const reply = await inTurn(options.signal, () => inServerTime(ask, ({ text }) => !isTaken(parseBody(text)))).catch(error => {
      checkUser()
      if (isTimeout(error)) slow.add(file)
      throw isAborted(error) ? error : noAnswerText(error)
    })
    checkUser()
    if (reply.status !== 200) throw `${t('request.httpError')} ${reply.status}`
    const body = parseEnvelope(reply.text)
    if (options.noVerify || isTaken(body)) return { ...body, data: readWith(options.read, body.data) }
    // the screen that was left without its user says so itself
    if (wantsNewSignIn(body)) signInRefused(sent, true)
    throw body.msg || body.message || t('request.unknownError')
  }

function parseEnvelope(text: string): Envelope {
  try {
    return envelopeOf(JSON.parse(text))
  } catch {
    throw t('request.parseError')
  }
}

/** Uploads of the trade, scanner and recogniser screens. */
export const requestFile = {
  uploadFile: uploader('file', () => ({ 'Accept-Language': systemInfo().language })),
}
