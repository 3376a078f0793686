const STORE_NAME = 'storage'

const TRANSACTION_TIMEOUT_MS = 6000

class TransactionTimeoutError extends Error {}

/** Settles like `work`, or rejects after the timeout and calls `onTimeout`. */
function runWithTimeout<T>(
  timeoutMs: number,
  work: (resolve: (value: T) => void, reject: (reason: unknown) => void) => void,
  onTimeout?: () => void,
) {
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new TransactionTimeoutError('The phone does not answer'))
      onTimeout?.()
    }, timeoutMs)
    work(
      value => (clearTimeout(timer), resolve(value)),
      reason => (clearTimeout(timer), reject(reason)),
    )
  })
}

export interface DatabaseOptions {
  /** The indexed fields, by index name. */
  indexes?: Record<string, string | string[]>
}

/**
 * Whether the connection was lost, which happens when the app was suspended. Other errors, such as a full storage,
 * would occur again.
 */
const isConnectionLost = (error: unknown) =>
  error instanceof DOMException &&
  (error.name === 'InvalidStateError' || /connection.*lost|lost.*connection/i.test(error.message))

/**
 * Opens a database on first use, without keeping its data in memory. The returned function runs `work` in one
 * transaction and resolves with its result (such as its requests) once everything is written. Transactions run in the
 * order of the calls.
 */
export function openDatabase(name: string, { indexes = {} }: DatabaseOptions = {}) {
  let connection: Promise<IDBDatabase> | undefined

  const open = (timeoutMs: number) =>
    runWithTimeout<IDBDatabase>(timeoutMs, (resolve, reject) => {
      const request = indexedDB.open(name)
      request.onupgradeneeded = () => {
        const store = request.result.createObjectStore(STORE_NAME)
        for (const [index, fields] of Object.entries(indexes)) store.createIndex(index, fields)
      }
      request.onsuccess = () => {
        // another browser tab needs to delete the database
        request.result.onversionchange = () => request.result.close()
        resolve(request.result)
      }
      request.onerror = () => reject(request.error)
    })

  const clearConnection = (error: unknown) => {
    connection = undefined
    throw error
  }

  async function runTransaction<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => R, timeoutMs: number) {
    connection ??= open(timeoutMs).catch(clearConnection)
    const transaction = (await connection).transaction(STORE_NAME, mode)
    return runWithTimeout<R>(
      timeoutMs,
      (resolve, reject) => {
        transaction.onabort = () => reject(transaction.error)
        try {
          const result = work(transaction.objectStore(STORE_NAME))
          transaction.oncomplete = () => resolve(result)
          // commits immediately, in case the app is closed now
          if (mode === 'readwrite') transaction.commit()
        } catch (error) {
          // rolls back the whole transaction
          reject(error)
          transaction.abort()
        }
      },
      () => {
        try {
          transaction.abort()
        } catch {
          // the transaction has already ended
        }
      },
    )
  }

  return <R>(
    mode: 'readonly' | 'readwrite',
    work: (store: IDBObjectStore) => R,
    timeoutMs = TRANSACTION_TIMEOUT_MS,
  ): Promise<R> =>
    runTransaction(mode, work, timeoutMs).catch(error => {
      if (error instanceof TransactionTimeoutError) return clearConnection(error)
      if (!isConnectionLost(error)) throw error
      connection = undefined
      return runTransaction(mode, work, timeoutMs)
    })
}
