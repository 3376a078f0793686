import { call, type RequestOptions } from './client'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './errors'
import type { AnyReader } from './read'
import { resolvePath, type RequestPath } from './serverPath'
import { uploadFile, uploadLocalized } from './upload'

/** Converts refusals to texts, and sign-in errors to the server's response. */
const toPlainError = (error: unknown) => {
  if (error instanceof SignInRequiredError) return error.reply
  return error instanceof RefusedError ? error.message : error
}

/** For uploads, errors without a response are texts too. */
const toPlainUploadError = (error: unknown) => (error instanceof NoResponseError || error instanceof NotSentError ? error.message : toPlainError(error))

const createMethod =
  (method: string) =>
  async <P extends string, R extends AnyReader>(path: RequestPath<P>, data?: object, options?: RequestOptions<R>, form?: unknown) => {
    try {
      return await call(method, resolvePath(path), data, options, form)
    } catch (error) {
      throw toPlainError(error)
    }
  }

const createUpload =
  (send: typeof uploadFile): typeof uploadFile =>
  async (...args) => {
    try {
      return await send(...args)
    } catch (error) {
      throw toPlainUploadError(error)
    }
  }

/**
 * Client of the main backend for code that expects errors as plain values. The app itself uses `backend`, which fails
 * with typed errors and handles lost responses.
 */
export const request = {
  options: createMethod('OPTIONS'),
  get: createMethod('GET'),
  post: createMethod('POST'),
  put: createMethod('PUT'),
  head: createMethod('HEAD'),
  delete: createMethod('DELETE'),
  trace: createMethod('TRACE'),
  connect: createMethod('CONNECT'),
  uploadFile: createUpload(uploadFile),
}

export const requestFile = { uploadFile: createUpload(uploadLocalized) }
