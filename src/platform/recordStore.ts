import type { RecordStoreName } from '@/config/stored/personal'
import { openDatabase, type DatabaseOptions } from './database'
import { copy } from './storage'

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
 *     const newest = await messages.list({ index: 'time', keyRange: createPrefixRange(chat), descending: true, limit: 20 })
 */
export function openRecordStore<T>(name: RecordStoreName, shape?: DatabaseOptions) {
  const disk = openDatabase(`tesmira-${name}`, shape)
  const failed =
    <R>(answer: R) =>
    (error: unknown) => {
      console.error(`[Storage] ${name}:`, error)
      return answer
    }
  const write = (work: (store: IDBObjectStore) => void) =>
    disk('readwrite', store => {
      work(store)
      return true
    }).catch(failed(false))

  return {
    get: (key: Key): Promise<T | undefined> => disk('readonly', store => store.get(key)).then(request => request.result, failed(undefined)),

    /** Returns the records in the order of `keys`; missing ones are `undefined`. */
    getAll: (keys: Key[]): Promise<(T | undefined)[]> =>
      disk('readonly', store => keys.map(key => store.get(key))).then(requests => requests.map(({ result }) => result), failed(keys.map(() => undefined))),

    count: (within?: Key | IDBKeyRange): Promise<number> => disk('readonly', store => store.count(within)).then(request => request.result, failed(0)),

    list: ({ index, keyRange: within, descending: backwards, limit }: Selection = {}): Promise<T[]> =>
      disk('readonly', store => {
        const source = index ? store.index(index) : store
        if (!backwards) return source.getAll(within, limit)
        const result: T[] = []
        const request = source.openCursor(within, 'prev')
        request.onsuccess = () => {
          const cursor = request.result
          if (!cursor) return
          result.push(cursor.value)
          if (result.length !== limit) cursor.continue()
        }
        return { result }
      }).then(({ result }) => result, failed([])),

    put: (key: Key, value: T) => write(store => store.put(copy(value), key)),

    /** Deletes the records `gone` and stores `entries` in one transaction. */
    putAll: (entries: [Key, T][], gone: Key[] = []) =>
      write(store => {
        gone.forEach(key => store.delete(key))
        entries.forEach(([key, value]) => store.put(copy(value), key))
      }),

    delete: (key: Key | IDBKeyRange) => write(store => store.delete(key)),

    clear: () => write(store => store.clear()),
  }
}

/** Deletes a whole store. Code that has it open finds it empty. */
export const deleteRecordStore = (name: RecordStoreName) => void indexedDB.deleteDatabase(`tesmira-${name}`)
