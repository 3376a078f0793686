import type { RecordStoreName } from '@/config/stored/personal'
import { openDatabase, type DatabaseOptions } from './database'
import { copy } from './storage'

type Key = IDBValidKey

interface Selection {
  /** The index whose order and keys count; without one, those of the records themselves. */
  index?: string
  /** One key, or a range of them: see `startingWith`. */
  keyRange?: Key | IDBKeyRange
  /** The last ones first. */
  descending?: boolean
  limit?: number
}

/** All keys that are lists beginning with these parts. */
export const createPrefixRange = (...parts: Key[]) => IDBKeyRange.bound(parts, [...parts, []])

/**
 * A named store for what is too much for `storage.ts`, which reads all it holds at the start of the app: messages,
 * photos, drafts with pictures. Nothing in it throws: what cannot be read is not there, and a write answers whether
 * the phone has taken it (a full or forbidden storage has not).
 *
 *     const messages = recordStore<Message>('messages', { indexes: { time: ['chat', 'time'] } })
 *     const newest = await messages.list({ index: 'time', within: startingWith(chat), backwards: true, limit: 20 })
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

    /** The records under these keys, each in its place. */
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

    /** Takes some records away and puts others in: all of it, or nothing. */
    putAll: (entries: [Key, T][], gone: Key[] = []) =>
      write(store => {
        gone.forEach(key => store.delete(key))
        entries.forEach(([key, value]) => store.put(copy(value), key))
      }),

    delete: (key: Key | IDBKeyRange) => write(store => store.delete(key)),

    clear: () => write(store => store.clear()),
  }
}

/** Takes a store away whole; who has it open finds it empty. */
export const deleteRecordStore = (name: RecordStoreName) => void indexedDB.deleteDatabase(`tesmira-${name}`)
