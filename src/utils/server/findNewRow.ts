import type { Id } from './read'
import type { Envelope } from './serverCall'

/** For `onLostResponse`: looks for a row that the list did not have before the request, and makes of it the missing data. */
export const findNewRow =
  <R extends { id: Id }, T>(getRows: () => Promise<R[]>, isSent: (row: R) => boolean, dataOf: (row: R) => T) =>
  async () => {
    const before = new Set((await getRows()).map(({ id }) => id))
    return async (): Promise<Envelope<T> | undefined> => {
      const found = (await getRows()).find(row => !before.has(row.id) && isSent(row))
      return found && { code: 200, data: dataOf(found) }
    }
  }
