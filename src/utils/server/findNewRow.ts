import type { Id } from './read'

/** For `onLostResponse`: looks for a row that the list did not have before the request. `replyOf` makes of it the lost reply. */
export const findNewRow =
  <R extends { id: Id }, T>(getRows: () => Promise<R[]>, isSent: (row: R) => boolean, replyOf: (row: R) => T) =>
  async () => {
    const before = new Set((await getRows()).map(({ id }) => id))
    return async () => {
      const found = (await getRows()).find(row => !before.has(row.id) && isSent(row))
      return found && replyOf(found)
    }
  }
