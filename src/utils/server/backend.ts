import type { endpoints } from '@/config/aiTravel'
import { emitEvent } from '@/utils/screen/events'
import { aiHttpRequest, type AiRequestOptions as AiOptions } from './aiHttpRequest'
import { aiTravelConfig } from './aiTravelConfig'
import { sendToBackend, type RequestOptions } from './client'
import { NotSentError } from './errors'
import type { AnySchema, Infer } from './read'
import { sendAndHandleLostResponse, type OnLostResponse } from './sendOnce'
import { getNoResponseMessage, type Envelope } from './serverCall'
import { fillPathTemplate, resolvePath, type RequestPath } from './serverPath'
import type { UploadOptions } from './upload'

export { SUCCESS, type Envelope } from './serverCall'
export type { UploadOptions } from './upload'

/** Options that callers outside `api/` may set. */
export type CallOptions = Pick<RequestOptions, 'signal' | 'isBackground'>

/** Required for every request except GET. */
export interface LostResponseOptions<T> {
  onLostResponse: OnLostResponse<T>
}

interface RetryOptions {
  /**
   * Identifies repeated attempts of one request, if its data differs between them, for example because it contains the
   * user's position. By default the data identifies them.
   */
  retryKey?: unknown
}

/** Like `sendAndHandleLostResponse`. Emits `changeEnded` if the request changes something. */
async function sendChange<T>(send: () => Promise<T>, onLostResponse: OnLostResponse<T>, key: string) {
  const sentAt = performance.now()
  let since = 0
  try {
    const result = await sendAndHandleLostResponse(send, onLostResponse, key)
    since = sentAt
    return result
  } finally {
    const until = performance.now()
    // later, because after an error the screen first undoes the change that it has shown
    if (onLostResponse !== 'readOnly') setTimeout(() => emitEvent('changeEnded', { since, until }))
  }
}

const createMethod =
  (method: string) =>
  async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    data: object | undefined,
    {
      onLostResponse,
      retryKey = data,
      ...options
    }: RequestOptions<R> & LostResponseOptions<Envelope<Infer<R>>> & RetryOptions,
    form?: unknown,
  ) => {
    const resolvedPath = resolvePath(path)
    // not for background requests: some are sent after each reload, so a failure would cause the next one
    return (options.isBackground ? sendAndHandleLostResponse : sendChange)(
      () => sendToBackend(method, resolvedPath, data, options, form),
      onLostResponse,
      JSON.stringify([method, resolvedPath, retryKey, options.params]),
    )
  }

/** The start of the app does not need this code. */
const loadUpload = () =>
  import('./upload').catch(error => {
    throw new NotSentError(getNoResponseMessage(error), { cause: error })
  })

const createUpload =
  (method: 'uploadFile' | 'uploadLocalized') =>
  async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    file: File,
    fields: object,
    { onLostResponse, ...options }: UploadOptions<R> & LostResponseOptions<Envelope<Infer<R>>>,
  ) => {
    const resolvedPath = resolvePath(path)
    return sendChange(
      async () => (await loadUpload())[method](resolvedPath, file, fields, options),
      onLostResponse,
      JSON.stringify([resolvedPath, fields, file.name, file.size, file.lastModified]),
    )
  }

/** Client of the main backend, for the functions in `api/`. Requests fail with one of the errors in `errors.ts`. */
export const backend = {
  get: async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    query?: object,
    options?: RequestOptions<R>,
  ) => sendToBackend('GET', resolvePath(path), query, options),
  post: createMethod('POST'),
  put: createMethod('PUT'),
  uploadFile: createUpload('uploadFile'),
  uploadLocalized: createUpload('uploadLocalized'),
}

const createAiMethod =
  (method: string) =>
  async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    data: object | undefined,
    { onLostResponse, retryKey = data, ...options }: AiOptions<R> & LostResponseOptions<Infer<R>> & RetryOptions,
  ) => {
    const resolvedPath = resolvePath(path)
    return sendChange(
      () => aiHttpRequest.request(resolvedPath, method, data, options),
      onLostResponse,
      JSON.stringify([method, resolvedPath, retryKey]),
    )
  }

type Endpoint = (typeof endpoints)[keyof typeof endpoints]

/** Client of the AI-travel service. Requests resolve with the whole response body, converted by `schema`. */
export const aiTravel = {
  get: async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    query?: Parameters<typeof aiHttpRequest.get>[1],
    options?: AiOptions<R>,
  ) => aiHttpRequest.get(resolvePath(path), query, options),
  post: createAiMethod('POST'),
  put: createAiMethod('PUT'),
  delete: createAiMethod('DELETE'),
  /** Replaces the `{names}` in a path with encoded values. */
  path: (endpoint: Endpoint, parts: Record<string, string | number>) =>
    fillPathTemplate(parts, encoded => aiTravelConfig.buildEndpoint(endpoint, encoded)),
}
