import { call, type RequestOptions } from './client'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './errors'
import type { AnyReader } from './read'
import { resolvePath, type RequestPath } from './serverPath'
import { uploadFile, uploadLocalized } from './upload'

/** Converts refusals to texts, and sign-in errors to the server's response. */
const plainFailure = (failure: unknown) => {
  if (failure instanceof SignInRequiredError) return failure.reply
  return failure instanceof RefusedError ? failure.message : failure
}

/** For uploads, errors without a response are texts too. */
const uploadFailure = (failure: unknown) => (failure instanceof NoResponseError || failure instanceof NotSentError ? failure.message : plainFailure(failure))

const verb =
  (method: string) =>
  async <P extends string, R extends AnyReader>(path: RequestPath<P>, data?: object, options?: RequestOptions<R>, form?: unknown) => {
    try {
      return await call(method, resolvePath(path), data, options, form)
    } catch (failure) {
      throw plainFailure(failure)
    }
  }

const upload =
  (send: typeof uploadFile): typeof uploadFile =>
  async (...args) => {
    try {
      return await send(...args)
    } catch (failure) {
      throw uploadFailure(failure)
    }
  }

/**
 * Client of the main backend for code that expects errors as plain values. The app itself uses `backend`, which fails
 * with typed errors and handles lost responses.
 */
export const request = {
  options: verb('OPTIONS'),
  get: verb('GET'),
  post: verb('POST'),
  put: verb('PUT'),
  head: verb('HEAD'),
  delete: verb('DELETE'),
  trace: verb('TRACE'),
  connect: verb('CONNECT'),
  uploadFile: upload(uploadFile),
}

export const requestFile = { uploadFile: upload(uploadLocalized) }
