import type { Id } from './read'

/**
 * For `onLostResponse`: finds out whether a request has added a row to a list. Remembers the rows before the request,
 * and afterwards looks for a new one that `isSent` accepts. `createResponse` creates the lost response from that row.
 */
export const findNewRow =
  <R extends { id: Id }, T>(getRows: () => Promise<R[]>, isSent: (row: R) => boolean, createResponse: (row: R) => T) =>
  async () => {
    const previousIds = new Set((await getRows()).map(({ id }) => id))
    return async () => {
      const found = (await getRows()).find(row => !previousIds.has(row.id) && isSent(row))
      return found && createResponse(found)
    }
  }
