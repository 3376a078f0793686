/**
 * The phone's key-value storage: synchronous, with a mirror in memory over IndexedDB.
 * Every write goes through at once; IndexedDB runs the transactions of one store in their order.
 */
const DATABASE = 'tesmira'
const STORE = 'storage'

const mirror = new Map<string, unknown>()
let database: IDBDatabase | undefined
const pending = new Set<Promise<void>>()

const openDatabase = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1)
    request.onupgradeneeded = () => request.result.createObjectStore(STORE)
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** Fills the mirror. A storage that is forbidden or broken leaves an app that forgets, not one that fails. */
export async function loadStorage() {
  try {
    database = await openDatabase()
    const store = database.transaction(STORE).objectStore(STORE)
    const [keys, values] = await Promise.all([settled(store.getAllKeys()), settled(store.getAll())])
    keys.forEach((key, index) => mirror.set(String(key), values[index]))
  } catch (error) {
    console.error('[Storage] Not available, nothing will be kept:', error)
  }
}

const settled = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

/** A copy that no later change of the original reaches, and that IndexedDB can take (it refuses proxies). */
export function copy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(copy) as T
  if (value && typeof value === 'object') {
    const kind = Object.prototype.toString.call(value)
    if (kind === '[object Object]') {
      return Object.fromEntries(Object.entries(value).filter(([, v]) => typeof v !== 'function').map(([k, v]) => [k, copy(v)])) as T
    }
  }
  return value
}

/** Writes what the mirror holds under a key: whenever it comes to run, the disk ends with the latest value. */
function write(key: string) {
  if (!database) return
  const run = async () => {
    const transaction = database!.transaction(STORE, 'readwrite')
    const done = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error)
    })
    const store = transaction.objectStore(STORE)
    if (mirror.has(key)) store.put(mirror.get(key), key)
    else store.delete(key)
    transaction.commit()
    await done
  }
  // phones drop the connection of an app that slept
  const again = async () => {
    database = await openDatabase()
    await run()
  }
  const written: Promise<void> = run()
    .catch(again)
    .catch(error => console.error(`[Storage] Failed to ${mirror.has(key) ? 'set' : 'remove'} ${key}:`, error))
    .finally(() => pending.delete(written))
  pending.add(written)
}

export const platformStorage = {
  /** The value as it was stored; an empty text when there is none. */
  get(key: string): unknown {
    return mirror.has(key) ? copy(mirror.get(key)) : ''
  },
  set(key: string, value: unknown) {
    mirror.set(key, copy(value))
    write(key)
  },
  remove(key: string) {
    mirror.delete(key)
    write(key)
  },
}

/** Settles when everything written so far is on the disk: to be awaited before another app takes over. */
export const storageWritten = async () => {
  while (pending.size) await Promise.all(pending)
}
