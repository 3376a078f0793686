import { createDecipheriv } from 'node:crypto'
import type { Feature, World } from './world'

/** One call as the answers see it: headers checked, body read. */
export interface Call {
  method: string
  /** Below "/api/front/". */
  path: string
  params: Record<string, string>
  query: Record<string, string>
  /** Fields of a JSON, form or multipart body. */
  body: Record<string, any>
  files: Record<string, File>
  headers: Headers
  /** The language in which the user reads the app. */
  language: string
  /** What the app runs on: "android", "ios", or "h5" in a browser. Empty where a call does not say. */
  platform: string
  /** The signed-in user's id. */
  uid?: number
}

/** A reply other than "here is your data". */
export class Refusal {
  constructor(
    readonly message: string,
    readonly code = 500,
    readonly data: unknown = null,
    /** Of the HTTP reply. */
    readonly status = 200,
  ) {}
}

export const refuse = (message: string, code?: number, data?: unknown): never => {
  throw new Refusal(message, code, data)
}

/** A body that is sent as it stands, without the envelope. */
export class Raw {
  constructor(readonly body: unknown) {}
}

export const MUST_SIGN_IN = 410000

export const envelope = (code: number, message: string, data: unknown) => ({ code, status: code === 200 ? 'OK' : 'ERROR', message, data })

/** One of the servers that the sandbox plays: where it stands, what its calls must carry, and how it speaks. */
export interface Service {
  /** Calls are recorded, and meet events, by what follows this. */
  root: string
  features: readonly Feature[]
  /** What is wrong with a call's headers by the server's clock; nothing when they are sound. */
  fault: (request: Request, now: number) => string | undefined
  userOf: (request: Request, world: World) => number | undefined
  languageOf: (request: Request) => string | null
  say: (code: number, message: string, data: unknown) => object
  /** For who asks without a sign-in that counts. */
  wantsSignIn: Refusal
}

const DAY = 86_400_000

/** The parts of the signed app header; fails when they cannot be read. */
function unseal(headers: Headers, key: string) {
  const decipher = createDecipheriv('aes-256-ecb', key, null)
  return (decipher.update(headers.get('X-App-Data') ?? '', 'base64url', 'utf8') + decipher.final('utf8')).split('|')
}

export const platformOf = (headers: Headers, key: string) => (headers.has('X-App-Data') && unseal(headers, key)[1]) || ''

/** What is wrong with the signed app header; nothing when it is sound. */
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
