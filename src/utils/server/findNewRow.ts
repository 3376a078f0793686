import type { Id } from './read'

/** For `onLostResponse`: looks for a row that was not in the list before the request. `createReply` creates the lost response from it. */
export const findNewRow =
  <R extends { id: Id }, T>(getRows: () => Promise<R[]>, isSent: (row: R) => boolean, createReply: (row: R) => T) =>
  async () => {
    const previousIds = new Set((await getRows()).map(({ id }) => id))
    return async () => {
      const found = (await getRows()).find(row => !previousIds.has(row.id) && isSent(row))
      return found && createReply(found)
    }
  }
