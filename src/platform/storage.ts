import { openDatabase } from './database'

const runTransaction = openDatabase('tesmira')
const cachedValues = new Map<string, unknown>()
let isAvailable = false
const pendingWrites = new Set<Promise<void>>()

/** A long timeout, because without the storage the user is signed out. */
const LOAD_TIMEOUT_MS = 15_000

/**
 * Loads the storage into memory. If that fails or takes too long, the app works without saving anything until the next
 * start, so that existing data is not overwritten.
 */
export async function loadStorage() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const loadTimeout = new Promise<never>(
    (_, reject) => (timer = setTimeout(() => reject(new Error('The phone does not answer')), LOAD_TIMEOUT_MS)),
  )
  try {
    const [keys, values] = await Promise.race([
      loadTimeout,
      runTransaction('readonly', store => [store.getAllKeys(), store.getAll()] as const, LOAD_TIMEOUT_MS),
    ])
    keys.result.forEach((key, index) => cachedValues.set(String(key), values.result[index]))
    isAvailable = true
  } catch (error) {
    console.error('[Storage] Not available, nothing will be kept:', error)
  }
  clearTimeout(timer)
}

/** Returns a deep copy that IndexedDB can store (it rejects proxies). */
export function cloneForStorage<T>(value: T): T {
  if (Array.isArray(value)) return value.map(cloneForStorage) as T
  if (value && typeof value === 'object') {
    const type = Object.prototype.toString.call(value)
    if (type === '[object Object]') {
      return Object.fromEntries(
        Object.entries(value)
          .filter(([, v]) => typeof v !== 'function')
          .map(([k, v]) => [k, cloneForStorage(v)]),
      ) as T
    }
  }
  return value
}

/**
 * Writes the current value of a key. Reads it when the transaction runs, so that the latest value is always written
 * last.
 */
function write(key: string) {
  if (!isAvailable) return
  const pendingWrite: Promise<void> = runTransaction(
    'readwrite',
    store => void (cachedValues.has(key) ? store.put(cachedValues.get(key), key) : store.delete(key)),
  )
    .catch(error => console.error(`[Storage] Failed to ${cachedValues.has(key) ? 'set' : 'remove'} ${key}:`, error))
    .finally(() => pendingWrites.delete(pendingWrite))
  pendingWrites.add(pendingWrite)
}

/**
 * The phone's key-value storage: synchronous, with a copy in memory of an IndexedDB database. It is loaded completely
 * at the start, so large data has its own databases. Changes are written immediately.
 */
export const platformStorage = {
  keys: () => [...cachedValues.keys()],
  /** Returns the stored value, or an empty text if there is none. */
  get(key: string): unknown {
    return cachedValues.has(key) ? cloneForStorage(cachedValues.get(key)) : ''
  },
  set(key: string, value: unknown) {
    cachedValues.set(key, cloneForStorage(value))
    write(key)
  },
  remove(key: string) {
    cachedValues.delete(key)
    write(key)
  },
}

/** Resolves when all changes are written. Must be awaited before another app is opened. */
export const waitForPendingWrites = async () => {
  while (pendingWrites.size) await Promise.all(pendingWrites)
}
