import { copy } from './storage'

/** How long the phone may take over one piece of work before it counts as failed. */
const PATIENCE = 6000

type Key = IDBValidKey

interface Selection {
  /** The index whose order and keys count; without one, those of the records themselves. */
  index?: string
  /** One key, or a range of them: see `startingWith`. */
  within?: Key | IDBKeyRange
  /** The last ones first. */
  backwards?: boolean
  limit?: number
}

/** All keys that are lists beginning with these parts. */
export const startingWith = (...parts: Key[]) => IDBKeyRange.bound(parts, [...parts, []])

class TooSlow extends Error {}

/** Settles as the work does, or fails when the phone has not answered in time. */
function inTime<T>(work: (resolve: (value: T) => void, reject: (reason: unknown) => void) => void, giveUp?: () => void) {
  return new Promise<T>((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new TooSlow('The phone does not answer'))
      giveUp?.()
    }, PATIENCE)
    const settle =
      <V>(end: (value: V) => void) =>
      (value: V) => {
        clearTimeout(timer)
        end(value)
      }
    work(settle(resolve), settle(reject))
  })
}

/**
 * A named store for what is too much for `storage.ts`, which reads all it holds at the start of the app: messages,
 * photos, drafts with pictures. It is opened by its first use. Nothing in it throws: what cannot be read is not there,
 * and a write answers whether the phone has taken it (a full or forbidden storage has not).
 *
 *     const messages = recordStore<Message>('messages', { time: ['chat', 'time'] })
 *     const newest = await messages.list({ index: 'time', within: startingWith(chat), backwards: true, limit: 20 })
 *
 * @param indexes the fields by which records are looked up; who changes them raises the version.
 */
export function recordStore<T>(name: string, indexes: Record<string, string | string[]> = {}, version = 1) {
  let connection: Promise<IDBDatabase> | undefined

  const open = () =>
    inTime<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(`tesmira-${name}`, version)
      request.onupgradeneeded = () => {
        const { result: database, transaction } = request
        const store = database.objectStoreNames.contains(name) ? transaction!.objectStore(name) : database.createObjectStore(name)
        for (const old of store.indexNames) store.deleteIndex(old)
        for (const [index, fields] of Object.entries(indexes)) store.createIndex(index, fields)
      }
      request.onsuccess = () => {
        const database = request.result
        database.onclose = forget
        database.onversionchange = () => {
          database.close()
          forget()
        }
        resolve(database)
      }
      request.onerror = () => reject(request.error)
    })

  function forget() {
    connection = undefined
  }

  /** One transaction; `work` answers how to read its result once all is done. */
  async function run<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => () => R): Promise<R> {
    const transaction = (await (connection ??= open())).transaction(name, mode)
    return inTime<R>(
      (resolve, reject) => {
        transaction.onabort = () => reject(transaction.error)
        try {
          const result = work(transaction.objectStore(name))
          transaction.oncomplete = () => resolve(result())
        } catch (error) {
          reject(error)
          transaction.abort()
        }
      },
      () => transaction.abort(),
    )
  }

  async function attempt<R>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => () => R, otherwise: R): Promise<R> {
    try {
      return await run(mode, work).catch(error => {
        forget()
        // phones drop the connection of an app that slept
        if (error instanceof TooSlow || error?.name === 'QuotaExceededError') throw error
        return run(mode, work)
      })
    } catch (error) {
      forget()
      console.error(`[Storage] ${name}:`, error)
      return otherwise
    }
  }

  const write = (work: (store: IDBObjectStore) => void) =>
    attempt(
      'readwrite',
      store => {
        work(store)
        return () => true
      },
      false,
    )

  return {
    get: (key: Key) =>
      attempt<T | undefined>(
        'readonly',
        store => {
          const request = store.get(key)
          return () => request.result
        },
        undefined,
      ),

    list: ({ index, within, backwards, limit }: Selection = {}) =>
      attempt<T[]>(
        'readonly',
        store => {
          const source = index ? store.index(index) : store
          if (!backwards) {
            const request = source.getAll(within, limit)
            return () => request.result
          }
          const found: T[] = []
          const request = source.openCursor(within, 'prev')
          request.onsuccess = () => {
            const cursor = request.result
            if (!cursor) return
            found.push(cursor.value)
            if (found.length !== limit) cursor.continue()
          }
          return () => found
        },
        [],
      ),

    put: (key: Key, value: T) => write(store => store.put(copy(value), key)),

    /** All of them, or none. */
    putAll: (entries: [Key, T][]) => write(store => entries.forEach(([key, value]) => store.put(copy(value), key))),

    delete: (key: Key | IDBKeyRange) => write(store => store.delete(key)),

    clear: () => write(store => store.clear()),
  }
}
