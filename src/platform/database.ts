const STORE = 'storage'

/** How long the phone may take over one piece of work before that counts as failed. */
const TRANSACTION_TIMEOUT_MS = 6000

class TooSlow extends Error {}

/** Settles as the work does, or fails when the phone has not answered in time. */
function inTime<T>(patience: number, work: (resolve: (value: T) => void, reject: (reason: unknown) => void) => void, giveUp?: () => void) {
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new TooSlow('The phone does not answer'))
      giveUp?.()
    }, patience)
    work(
      value => (clearTimeout(timer), resolve(value)),
      reason => (clearTimeout(timer), reject(reason)),
    )
  })
}

export interface DatabaseOptions {
  /** The fields by which records are looked up, by the name of the index. */
  indexes?: Record<string, string | string[]>
  /** Rises when the indexes or the records change. */
  version?: number
  /** Brings the records of an earlier version into their present form. */
  upgrade?: (store: IDBObjectStore) => void
}

/** Phones drop the connection of an app that slept. Any other failure, such as a full storage, would meet the next one as well. */
const isLost = (error: unknown) => error instanceof DOMException && (error.name === 'InvalidStateError' || /connection.*lost|lost.*connection/i.test(error.message))

/**
 * A database of the phone, opened when first needed; nothing of it is held in memory. What this returns does some work
 * in one transaction, and answers with what the work returned (its requests, say) once all of it is on the disk.
 * Transactions run in the order in which they were asked for.
 */
export function openDatabase(name: string, { indexes = {}, version = 1, upgrade }: DatabaseOptions = {}) {
  let connection: Promise<IDBDatabase> | undefined

  const open = (patience: number) =>
    inTime<IDBDatabase>(patience, (resolve, reject) => {
      const request = indexedDB.open(name, version)
      request.onupgradeneeded = () => {
        const { result: database, transaction } = request
        const store = database.objectStoreNames.contains(STORE) ? transaction!.objectStore(STORE) : database.createObjectStore(STORE)
        for (const old of [...store.indexNames]) store.deleteIndex(old)
        for (const [index, fields] of Object.entries(indexes)) store.createIndex(index, fields)
        upgrade?.(store)
      }
      request.onsuccess = () => {
        // a newer version of the app, in another window of the browser, wants to change the shape
        request.result.onversionchange = () => request.result.close()
        resolve(request.result)
      }
      request.onerror = () => reject(request.error)
    })

  const forget = (error: unknown) => {
    connection = undefined
    throw error
  }

  async function attempt<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => R, patience: number) {
    connection ??= open(patience).catch(forget)
    const transaction = (await connection).transaction(STORE, mode)
    return inTime<R>(
      patience,
      (resolve, reject) => {
        transaction.onabort = () => reject(transaction.error)
        try {
          const answer = work(transaction.objectStore(STORE))
          transaction.oncomplete = () => resolve(answer)
          // on its way to the disk at once, should the app be closed now
          if (mode === 'readwrite') transaction.commit()
        } catch (error) {
          // all of the work or none
          reject(error)
          transaction.abort()
        }
      },
      () => {
        try {
          transaction.abort()
        } catch {
          // it ended while the app slept
        }
      },
    )
  }

  return <R>(mode: 'readonly' | 'readwrite', work: (store: IDBObjectStore) => R, patience = TRANSACTION_TIMEOUT_MS): Promise<R> =>
    attempt(mode, work, patience).catch(error => {
      if (error instanceof TooSlow) return forget(error)
      if (!isLost(error)) throw error
      connection = undefined
      return attempt(mode, work, patience)
    })
}
