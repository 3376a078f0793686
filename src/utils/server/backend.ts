import type { endpoints } from '@/config/aiTravel'
import { aiHttpRequest, type Options as AiOptions } from './aiHttpRequest'
import { aiTravelConfig } from './aiTravelConfig'
import { call, type RequestOptions } from './client'
import type { AnyReader, Read } from './read'
import { sendDeclared, type OnLostResponse } from './sendOnce'
import type { Envelope } from './serverCall'
import { namedPath, pathText, type PathOf } from './serverPath'
import { uploadFile, uploadLocalized, type UploadOptions } from './upload'

export type { RequestOptions } from './client'
export { SUCCESS, type Envelope } from './serverCall'
export type { UploadOptions } from './upload'

/** Every request that is no plain GET declares it, or it does not compile. */
export interface Declared<T> {
  onLostResponse: OnLostResponse<T>
}

interface Attempt {
  /** The same for every attempt to do one thing, and for nothing else, where the data does not tell: a position changes in between. */
  attemptOf?: unknown
}

const changing =
  (method: string) =>
  async <P extends string, R extends AnyReader>(
    path: PathOf<P>,
    data: object | undefined,
    { onLostResponse, attemptOf = data, ...options }: RequestOptions<R> & Declared<Envelope<Read<R>>> & Attempt,
    form?: unknown,
  ) => {
    const address = pathText(path)
    return sendDeclared(() => call(method, address, data, options, form), onLostResponse, JSON.stringify([method, address, attemptOf, options.params]))
  }

const uploading =
  (send: typeof uploadFile) =>
  async <P extends string, R extends AnyReader>(path: PathOf<P>, file: File, fields: object, { onLostResponse, ...options }: UploadOptions<R> & Declared<Envelope<Read<R>>>) => {
    const address = pathText(path)
    return sendDeclared(
      () => send(address, file, fields, options),
      onLostResponse,
      JSON.stringify([address, fields, options.attemptOf ?? [file.name, file.size, file.lastModified]]),
    )
  }

/** The main backend, for the functions in `api/`. A request fails with one of the errors of `failure.ts`. */
export const backend = {
  get: async <P extends string, R extends AnyReader>(path: PathOf<P>, query?: object, options?: RequestOptions<R>) => call('GET', pathText(path), query, options),
  post: changing('POST'),
  put: changing('PUT'),
  uploadFile: uploading(uploadFile),
  uploadLocalized: uploading(uploadLocalized),
}

const changingPlans =
  (method: string) =>
  async <P extends string, R extends AnyReader>(
    path: PathOf<P>,
    data: object | undefined,
    { onLostResponse, attemptOf = data, ...options }: AiOptions<R> & Declared<Read<R>> & Attempt,
  ) => {
    const address = pathText(path)
    return sendDeclared(() => aiHttpRequest.request(address, method, data, options), onLostResponse, JSON.stringify([method, address, attemptOf]))
  }

type Endpoint = (typeof endpoints)[keyof typeof endpoints]

/** The AI-travel service, in the same way. Each call resolves with what its reader makes of the whole reply. */
export const aiTravel = {
  get: async <P extends string, R extends AnyReader>(path: PathOf<P>, query?: Parameters<typeof aiHttpRequest.get>[1], options?: AiOptions<R>) =>
    aiHttpRequest.get(pathText(path), query, options),
  post: changingPlans('POST'),
  put: changingPlans('PUT'),
  delete: changingPlans('DELETE'),
  /** Fills in the `{names}` of a path. */
  path: (endpoint: Endpoint, parts: Record<string, string | number>) => namedPath(parts, encoded => aiTravelConfig.buildEndpoint(endpoint, encoded)),
}
