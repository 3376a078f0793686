import { aiHttpRequest, type Options as AiOptions } from './aiHttpRequest'
import { aiTravelConfig } from './aiTravelConfig'
import { call, type RequestOptions } from './client'
import type { AnyReader, Read } from './read'
import { sendDeclared, type OnLostResponse } from './sendOnce'
import type { Envelope } from './serverCall'
import { pathPart, type PathOf, type ServerPath } from './serverPath'
import { uploadFile, uploadLocalized, type UploadOptions } from './upload'

export type { RequestOptions } from './client'
export { SUCCESS, type Envelope } from './serverCall'
export type { UploadOptions } from './upload'

/** Every request that is no plain GET declares it, or it does not compile. */
export interface Declared<T> {
  onLostResponse: OnLostResponse<T>
}

interface Attempt {
  /** The same for every attempt to do one thing, where the data changes in between, such as the phone's position. */
  attemptOf?: unknown
}

const changing =
  (method: string) =>
  <P extends string, R extends AnyReader>(
    path: PathOf<P>,
    data: object | undefined,
    { onLostResponse, attemptOf = data, ...options }: RequestOptions<R> & Declared<Envelope<Read<R>>> & Attempt,
    form?: unknown,
  ) =>
    sendDeclared(() => call(method, path, data, options, form), onLostResponse, JSON.stringify([method, path, attemptOf, options.params]))

const uploading =
  (send: typeof uploadFile) =>
  <P extends string, R extends AnyReader>(path: PathOf<P>, file: File, fields: object, { onLostResponse, ...options }: UploadOptions<R> & Declared<Envelope<Read<R>>>) =>
    sendDeclared(() => send(path, file, fields, options), onLostResponse, JSON.stringify([path, fields, options.attemptOf ?? [file.name, file.size, file.lastModified]]))

/** The main backend, for the functions in `api/`. A request fails with one of the errors of `failure.ts`. */
export const backend = {
  get: <P extends string, R extends AnyReader>(path: PathOf<P>, query?: object, options?: RequestOptions<R>) => call('GET', path, query, options),
  post: changing('POST'),
  put: changing('PUT'),
  uploadFile: uploading(uploadFile),
  uploadLocalized: uploading(uploadLocalized),
}

const changingPlans =
  (method: string) =>
  <P extends string, R extends AnyReader>(path: PathOf<P>, data: object | undefined, { onLostResponse, ...options }: AiOptions<R> & Declared<Read<R>>) =>
    sendDeclared(() => aiHttpRequest.request(path, method, data, options), onLostResponse, JSON.stringify([method, path, data]))

/** The AI-travel service, in the same way. Each call resolves with what its reader makes of the whole reply. */
export const aiTravel = {
  get: <P extends string, R extends AnyReader>(path: PathOf<P>, query?: Parameters<typeof aiHttpRequest.get>[1], options?: AiOptions<R>) => aiHttpRequest.get(path, query, options),
  post: changingPlans('POST'),
  put: changingPlans('PUT'),
  delete: changingPlans('DELETE'),
  /** Fills in the `{names}` of a path. */
  path: (template: string, parts: Record<string, string | number>) =>
    aiTravelConfig.buildEndpoint(template, Object.fromEntries(Object.entries(parts).map(([name, part]) => [name, pathPart(part)]))) as ServerPath,
}
