import type { RecordStoreName } from '@/config/stored/personal'
import { openDatabase, type DatabaseOptions } from './database'
import { cloneForStorage } from './storage'

type Key = IDBValidKey

interface Selection {
  /** The index used for the order and for `keyRange`; by default the primary key. */
  index?: string
  /** One key or a range: see `createPrefixRange`. */
  keyRange?: Key | IDBKeyRange
  /** Returns the last records first. */
  descending?: boolean
  limit?: number
}

/** Returns the range of all array keys that begin with these parts. */
export const createPrefixRange = (...parts: Key[]) => IDBKeyRange.bound(parts, [...parts, []])

/**
 * Opens a store for data that is too large for `storage.ts`, which is loaded completely at the start: messages, photos,
 * drafts with pictures. Its functions never reject: unreadable records count as missing, and writes resolve with
 * `false` if they fail, for example because the storage is full.
 *
 *     const messages = openRecordStore<Message>('messages', { indexes: { time: ['chat', 'time'] } })
 *     const newest = await messages.list({ index: 'time', keyRange: createPrefixRange(chat), limit: 20 })
 */
export function openRecordStore<T>(name: RecordStoreName, options?: DatabaseOptions) {
  const runTransaction = openDatabase(`tesmira-${name}`, options)
  const logAndReturn =
    <R>(fallback: R) =>
    (error: unknown) => {
      console.error(`[Storage] ${name}:`, error)
      return fallback
    }
  const write = (work: (store: IDBObjectStore) => void) =>
    runTransaction('readwrite', store => {
      work(store)
      return true
    }).catch(logAndReturn(false))

  return {
    get: (key: Key): Promise<T | undefined> =>
      runTransaction('readonly', store => store.get(key)).then(request => request.result, logAndReturn(undefined)),

    /** Returns the records in the order of `keys`; missing ones are `undefined`. */
    getAll: (keys: Key[]): Promise<(T | undefined)[]> =>
      runTransaction('readonly', store => keys.map(key => store.get(key))).then(
        requests => requests.map(({ result }) => result),
        logAndReturn(keys.map(() => undefined)),
      ),

    count: (keyRange?: Key | IDBKeyRange): Promise<number> =>
      runTransaction('readonly', store => store.count(keyRange)).then(request => request.result, logAndReturn(0)),

    list: ({ index, keyRange, descending, limit }: Selection = {}): Promise<T[]> =>
      runTransaction('readonly', store => {
        const source = index ? store.index(index) : store
        if (!descending) return source.getAll(keyRange, limit)
        const result: T[] = []
        const request = source.openCursor(keyRange, 'prev')
        request.onsuccess = () => {
          const cursor = request.result
          if (!cursor) return
          result.push(cursor.value)
          if (result.length !== limit) cursor.continue()
        }
        return { result }
      }).then(({ result }) => result, logAndReturn([])),

    put: (key: Key, value: T) => write(store => store.put(cloneForStorage(value), key)),

    /** Deletes the records `deletedKeys` and stores `entries` in one transaction. */
    putAll: (entries: [Key, T][], deletedKeys: Key[] = []) =>
      write(store => {
        deletedKeys.forEach(key => store.delete(key))
        entries.forEach(([key, value]) => store.put(cloneForStorage(value), key))
      }),

    delete: (key: Key | IDBKeyRange) => write(store => store.delete(key)),

    clear: () => write(store => store.clear()),
  }
}

/** Deletes a whole store. Objects from `openRecordStore` keep working and find it empty. */
export const deleteRecordStore = (name: RecordStoreName) => void indexedDB.deleteDatabase(`tesmira-${name}`)
