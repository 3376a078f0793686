import { createUserChangedError } from './errors'
import { userId } from './session'

/**
 * Wraps a request that replaces a value on the server, such as a nickname. A call waits for the previous one to end:
 * otherwise an older value could arrive last. If the user has signed out meanwhile, it is not sent.
 */
export function sendInOrder<A extends unknown[], R>(send: (...args: A) => Promise<R>) {
  let previousRequest: Promise<unknown> = Promise.resolve()
  return (...args: A): Promise<R> => {
    const user = userId.value
    const sendForSameUser = async () => {
      if (userId.value !== user) throw createUserChangedError()
      return send(...args)
    }
    const request = previousRequest.then(sendForSameUser, sendForSameUser)
    previousRequest = request
    return request
  }
}
