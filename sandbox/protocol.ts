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

/** An unsuccessful response. Thrown by `refuse`. */
export class RefusedResponse {
  constructor(
    readonly message: string,
    readonly code = 500,
    readonly data: unknown = null,
    /** The HTTP status. */
    readonly status = 200,
  ) {}
}

export const refuse = (message: string, code?: number, data?: unknown): never => {
  throw new RefusedResponse(message, code, data)
}

/** A response body that is sent unchanged, without the envelope. */
export class RawResponse {
  constructor(readonly body: unknown) {}
}

export const SIGN_IN_REQUIRED_CODE = 410000

export const createEnvelope = (code: number, message: string, data: unknown) => ({
  code,
  status: code === 200 ? 'OK' : 'ERROR',
  message,
  data,
})

/** One of the simulated servers: its URLs, required headers and response format. */
export interface Service {
  /** The prefix of all paths. The sandbox identifies requests by the rest of the path. */
  root: string
  features: readonly Feature[]
  /** Returns an error message if the headers of a request are invalid. `now` is the server's time. */
  findRequestError: (request: Request, now: number) => string | undefined
  getUserId: (request: Request, world: World) => number | undefined
  getLanguage: (request: Request) => string | null
  createResponseBody: (code: number, message: string, data: unknown) => object
  /** The response to requests without a valid sign-in. */
  signInRequired: RefusedResponse
}

const DAY = 86_400_000

/** Decrypts the signed app header; throws if it is invalid. */
function decryptAppHeader(headers: Headers, key: string) {
  const decipher = createDecipheriv('aes-256-ecb', key, null)
  return (decipher.update(headers.get('X-App-Data') ?? '', 'base64url', 'utf8') + decipher.final('utf8')).split('|')
}

export const getPlatform = (headers: Headers, key: string) =>
  (headers.has('X-App-Data') && decryptAppHeader(headers, key)[1]) || ''

/** Returns an error message if the signed app header is missing, modified or too old. */
export function findHeaderError(headers: Headers, key: string, now = Date.now()): string | undefined {
  const time = headers.get('REQUEST_TIME')
  if (!headers.get('X-App-Data')) return 'X-App-Data is missing'
  try {
    const [app, platform, version, versionCode, timestamp, device] = decryptAppHeader(headers, key)
    if (app !== 'tesmira' || !platform || !version || !versionCode || !device) return 'X-App-Data is incomplete'
    if (timestamp !== time) return 'REQUEST_TIME differs from X-App-Data'
    if (!(Math.abs(now - Number(timestamp)) < DAY)) return 'X-App-Data is stale'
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
