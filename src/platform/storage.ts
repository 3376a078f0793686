import { openDatabase } from './database'

/**
 * The phone's key-value storage: synchronous, with a mirror in memory over IndexedDB. All of it is read at the start
 * of the app: what is large has a database of its own. Every write goes through at once.
 */
const disk = openDatabase('tesmira')
const mirror = new Map<string, unknown>()
let isAvailable = false
const pending = new Set<Promise<void>>()

/** A start without it knows no user: worth a wait, though not one without end. */
const LOAD_TIMEOUT_MS = 15_000

/**
 * Fills the mirror. A storage that is forbidden, broken or slow leaves an app that forgets, not one that fails: nothing
 * is written until the next start, or what is there would be lost.
 */
export async function loadStorage() {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooSlow = new Promise<never>((_, reject) => (timer = setTimeout(() => reject(new Error('The phone does not answer')), LOAD_TIMEOUT_MS)))
  try {
    const [keys, values] = await Promise.race([tooSlow, disk('readonly', store => [store.getAllKeys(), store.getAll()] as const, LOAD_TIMEOUT_MS)])
    keys.result.forEach((key, index) => mirror.set(String(key), values.result[index]))
    isAvailable = true
  } catch (error) {
    console.error('[Storage] Not available, nothing will be kept:', error)
  }
  clearTimeout(timer)
}

/** A copy that no later change of the original reaches, and that IndexedDB can take (it refuses proxies). */
export function copy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(copy) as T
  if (value && typeof value === 'object') {
    const kind = Object.prototype.toString.call(value)
    if (kind === '[object Object]') {
      return Object.fromEntries(
        Object.entries(value)
          .filter(([, v]) => typeof v !== 'function')
          .map(([k, v]) => [k, copy(v)]),
      ) as T
    }
  }
  return value
}

/** Writes what the mirror holds under a key: whenever it comes to run, the disk ends with the latest value. */
function write(key: string) {
  if (!isAvailable) return
  const written: Promise<void> = disk('readwrite', store => void (mirror.has(key) ? store.put(mirror.get(key), key) : store.delete(key)))
    .catch(error => console.error(`[Storage] Failed to ${mirror.has(key) ? 'set' : 'remove'} ${key}:`, error))
    .finally(() => pending.delete(written))
  pending.add(written)
}

export const platformStorage = {
  keys: () => [...mirror.keys()],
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
export const waitForPendingWrites = async () => {
  while (pending.size) await Promise.all(pending)
}
