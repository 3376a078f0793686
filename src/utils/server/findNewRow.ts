import type { Id } from './read'

/** For `onLostResponse`: looks for a row that was not in the list before the request. `replyOf` creates the lost response from it. */
export const findNewRow =
  <R extends { id: Id }, T>(getRows: () => Promise<R[]>, isSent: (row: R) => boolean, replyOf: (row: R) => T) =>
  async () => {
    const before = new Set((await getRows()).map(({ id }) => id))
    return async () => {
      const found = (await getRows()).find(row => !before.has(row.id) && isSent(row))
      return found && replyOf(found)
    }
  }
