import type { endpoints } from '@/config/aiTravel'
import { aiHttpRequest, type AiRequestOptions as AiOptions } from './aiHttpRequest'
import { aiTravelConfig } from './aiTravelConfig'
import { call, type RequestOptions } from './client'
import type { AnyReader, Read } from './read'
import { sendAndHandleLostResponse, type OnLostResponse } from './sendOnce'
import type { Envelope } from './serverCall'
import { fillPathTemplate, resolvePath, type RequestPath } from './serverPath'
import { uploadFile, uploadLocalized, type UploadOptions } from './upload'

export type { RequestOptions } from './client'
export { SUCCESS, type Envelope } from './serverCall'
export type { UploadOptions } from './upload'

/** Required for every request except GET. */
export interface LostResponseOptions<T> {
  onLostResponse: OnLostResponse<T>
}

interface Attempt {
  /** Identifies repeated attempts when the data cannot, because part of it changes in between, such as the position. */
  retryKey?: unknown
}

const createMethod =
  (method: string) =>
  async <P extends string, R extends AnyReader>(
    path: RequestPath<P>,
    data: object | undefined,
    { onLostResponse, retryKey = data, ...options }: RequestOptions<R> & LostResponseOptions<Envelope<Read<R>>> & Attempt,
    form?: unknown,
  ) => {
    const address = resolvePath(path)
    return sendAndHandleLostResponse(() => call(method, address, data, options, form), onLostResponse, JSON.stringify([method, address, retryKey, options.params]))
  }

const createUpload =
  (send: typeof uploadFile) =>
  async <P extends string, R extends AnyReader>(
    path: RequestPath<P>,
    file: File,
    fields: object,
    { onLostResponse, ...options }: UploadOptions<R> & LostResponseOptions<Envelope<Read<R>>>,
  ) => {
    const address = resolvePath(path)
    return sendAndHandleLostResponse(
      () => send(address, file, fields, options),
      onLostResponse,
      JSON.stringify([address, fields, options.retryKey ?? [file.name, file.size, file.lastModified]]),
    )
  }

/** Client of the main backend, for the functions in `api/`. Requests fail with one of the errors in `errors.ts`. */
export const backend = {
  get: async <P extends string, R extends AnyReader>(path: RequestPath<P>, query?: object, options?: RequestOptions<R>) => call('GET', resolvePath(path), query, options),
  post: createMethod('POST'),
  put: createMethod('PUT'),
  uploadFile: createUpload(uploadFile),
  uploadLocalized: createUpload(uploadLocalized),
}

const createAiMethod =
  (method: string) =>
  async <P extends string, R extends AnyReader>(
    path: RequestPath<P>,
    data: object | undefined,
    { onLostResponse, retryKey = data, ...options }: AiOptions<R> & LostResponseOptions<Read<R>> & Attempt,
  ) => {
    const address = resolvePath(path)
    return sendAndHandleLostResponse(() => aiHttpRequest.request(address, method, data, options), onLostResponse, JSON.stringify([method, address, retryKey]))
  }

type Endpoint = (typeof endpoints)[keyof typeof endpoints]

/** Client of the AI-travel service. Requests resolve with the whole response body, converted by `read`. */
export const aiTravel = {
  get: async <P extends string, R extends AnyReader>(path: RequestPath<P>, query?: Parameters<typeof aiHttpRequest.get>[1], options?: AiOptions<R>) =>
    aiHttpRequest.get(resolvePath(path), query, options),
  post: createAiMethod('POST'),
  put: createAiMethod('PUT'),
  delete: createAiMethod('DELETE'),
  /** Replaces the `{names}` in a path with encoded values. */
  path: (endpoint: Endpoint, parts: Record<string, string | number>) => fillPathTemplate(parts, encoded => aiTravelConfig.buildEndpoint(endpoint, encoded)),
}
