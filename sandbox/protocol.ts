import { createDecipheriv } from 'node:crypto'
import type { Feature, World } from './world'

/** A request with verified headers and a parsed body. */
export interface Call {
  method: string
  /** The path after "/api/front/". */
  path: string
  params: Record<string, string>
  query: Record<string, string>
  /** Fields of a JSON, form or multipart body. */
  body: Record<string, any>
  files: Record<string, File>
  headers: Headers
  /** The user's app language. */
  language: string
  /** The app's platform: "android", "ios", or "h5" in a browser. Empty if the request does not contain it. */
  platform: string
  /** The signed-in user's id. */
  uid?: number
}

/** Any response other than a successful one with data. */
export class Refusal {
  constructor(
    readonly message: string,
    readonly code = 500,
    readonly data: unknown = null,
    /** The HTTP status. */
    readonly status = 200,
  ) {}
}

export const refuse = (message: string, code?: number, data?: unknown): never => {
  throw new Refusal(message, code, data)
}

/** A response body that is sent unchanged, without the envelope. */
export class Raw {
  constructor(readonly body: unknown) {}
}

export const MUST_SIGN_IN = 410000

export const envelope = (code: number, message: string, data: unknown) => ({ code, status: code === 200 ? 'OK' : 'ERROR', message, data })

/** One of the simulated servers: its path, the headers it requires and its response format. */
export interface Service {
  /** The path prefix. Requests are recorded, and events assigned, by the path after it. */
  root: string
  features: readonly Feature[]
  /** Returns what is wrong with a request's headers at the server's time; undefined if they are valid. */
  fault: (request: Request, now: number) => string | undefined
  userOf: (request: Request, world: World) => number | undefined
  languageOf: (request: Request) => string | null
  say: (code: number, message: string, data: unknown) => object
  /** The response to requests without a valid sign-in. */
  wantsSignIn: Refusal
}

const DAY = 86_400_000

/** Decrypts the signed app header; throws if it is invalid. */
function unseal(headers: Headers, key: string) {
  const decipher = createDecipheriv('aes-256-ecb', key, null)
  return (decipher.update(headers.get('X-App-Data') ?? '', 'base64url', 'utf8') + decipher.final('utf8')).split('|')
}

export const platformOf = (headers: Headers, key: string) => (headers.has('X-App-Data') && unseal(headers, key)[1]) || ''

/** Returns what is wrong with the signed app header; undefined if it is valid. */
export function headerFault(headers: Headers, key: string, now = Date.now()): string | undefined {
  const time = headers.get('REQUEST_TIME')
  if (!headers.get('X-App-Data')) return 'X-App-Data is missing'
  try {
    const [app, platform, version, versionCode, moment, device] = unseal(headers, key)
    if (app !== 'tesmira' || !platform || !version || !versionCode || !device) return 'X-App-Data is incomplete'
    if (moment !== time) return 'REQUEST_TIME differs from X-App-Data'
    if (!(Math.abs(now - Number(moment)) < DAY)) return 'X-App-Data is stale'
  } catch {
    return 'X-App-Data cannot be read'
  }
}

export async function readBody(request: Request): Promise<Pick<Call, 'body' | 'files'>> {
  const type = request.headers.get('content-type') ?? ''
  if (/form/.test(type)) {
    const parts = [...(await request.formData())]
    return {
      body: Object.fromEntries(parts.filter(([, value]) => typeof value === 'string')),
      files: Object.fromEntries(parts.filter((part): part is [string, File] => typeof part[1] !== 'string')),
    }
  }
  const text = await request.text()
  return { body: text ? JSON.parse(text) : {}, files: {} }
}
