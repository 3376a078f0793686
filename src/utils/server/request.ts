import { sendToBackend, type RequestOptions } from './client'
import { NoResponseError, NotSentError, RefusedError, SignInRequiredError } from './errors'
import type { AnySchema } from './read'
import { resolvePath, type RequestPath } from './serverPath'
import { uploadFile, uploadLocalized } from './upload'

/** Converts a `RefusedError` to its message, and a `SignInRequiredError` to the server's response. */
const toPlainError = (error: unknown) => {
  if (error instanceof SignInRequiredError) return error.reply
  return error instanceof RefusedError ? error.message : error
}

/** Like `toPlainError`, for uploads: errors without a response are converted to their message too. */
const toPlainUploadError = (error: unknown) =>
  error instanceof NoResponseError || error instanceof NotSentError ? error.message : toPlainError(error)

const createMethod =
  (method: string) =>
  async <P extends string, R extends AnySchema>(
    path: RequestPath<P>,
    data?: object,
    options?: RequestOptions<R>,
    form?: unknown,
  ) => {
    try {
      return await sendToBackend(method, resolvePath(path), data, options, form)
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

/** Like `request`, for uploads in the form field "file". */
export const requestFile = { uploadFile: createUpload(uploadLocalized) }
