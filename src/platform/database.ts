const STORE = 'storage'

const openDatabase = (name: string) =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const isFull = (error: unknown) => error instanceof DOMException && error.name === 'QuotaExceededError'

/**
 * A database of the phone, opened when first needed; nothing of it is held in memory. What this returns does some work
 * in one transaction, and answers with what the work returned (its requests, say) once all of it is on the disk.
 * Transactions run in the order in which they were asked for.
 */
export function phoneDatabase(name: string) {
  let connection: Promise<IDBDatabase> | undefined

  async function attempt<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => R) {
    connection ??= openDatabase(name)
    const transaction = (await connection).transaction(STORE, mode)
    const answer = work(transaction.objectStore(STORE))
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
    return answer
  }

  return <R>(mode: 'readonly' | 'readwrite', work: (store: IDBObjectStore) => R): Promise<R> =>
    attempt(mode, work).catch(error => {
      if (isFull(error)) throw error
      // phones drop the connection of an app that slept
      connection = undefined
      return attempt(mode, work)
    })
}
