import { CACHE_DURATIONS, CacheKeys, type Json, type StoredKey, type StoredValues } from '@/config/stored'
import { platformStorage } from '@/platform/storage'
import type { Schema } from '@/utils/server/read'

/**
 * The app's storage on the phone. Never throws: `getItem` returns an empty text for a key without a value, and `null`
 * after an error.
 */
export const storage = {
  setItem<K extends StoredKey>(key: K, value: StoredValues[K]) {
    try {
      platformStorage.set(key, value)
    } catch (error) {
      console.error(`[Storage] Failed to set ${key}:`, error)
    }
  },
  getItem<K extends StoredKey>(key: K): StoredValues[K] | '' | null {
    try {
      return platformStorage.get(key) as StoredValues[K] | ''
    } catch (error) {
      console.error(`[Storage] Failed to get ${key}:`, error)
      return null
    }
  },
  removeItem(key: StoredKey) {
    try {
      platformStorage.remove(key)
    } catch (error) {
      console.error(`[Storage] Failed to remove ${key}:`, error)
    }
  },
}

/** Parses a record stored as JSON text. Returns `undefined` if the text is invalid or does not match the schema. */
export function parseRecord<T extends object>(text: Json<T> | '' | null | undefined, read: Schema<T>): T | undefined {
  if (!text) return undefined
  try {
    return read(typeof text === 'string' ? JSON.parse(text) : text)
  } catch {
    return undefined
  }
}

type RecordKey = { [K in StoredKey]: StoredValues[K] extends Json<object> ? K : never }[StoredKey]
type RecordOf<K extends RecordKey> = StoredValues[K] extends Json<infer T extends object> ? T : never

/** Returns a stored record, validated like data from the server. */
export const readRecord = <K extends RecordKey>(key: K, read: Schema<RecordOf<K>>) =>
  parseRecord(storage.getItem(key) as Json<RecordOf<K>>, read)
export const writeRecord = <K extends RecordKey>(key: K, record: RecordOf<K>) =>
  storage.setItem(key, JSON.stringify(record) as StoredValues[K])

const EXPIRY_KEY = '_expire_2024_12_17_18_44'

const getExpiries = () => {
  const table = storage.getItem(EXPIRY_KEY)
  return table && typeof table === 'object' ? table : {}
}

function setLifetime(key: StoredKey, lifetime?: number) {
  const table = getExpiries()
  if (lifetime === undefined && !(key in table)) return
  delete table[key]
  const now = Date.now()
  storage.setItem(EXPIRY_KEY, lifetime === undefined ? table : { ...table, [key]: [now, now + lifetime] })
}

/** Whether an entry has expired, or was written in the future because the clock has been set back since. */
function hasExpired(key: StoredKey) {
  const row: unknown = getExpiries()[key]
  if (row === undefined) return false
  const now = Date.now()
  return !Array.isArray(row) || !(row[0] <= now && now <= row[1])
}

/** Stored values with an optional lifetime in milliseconds. */
export const Cache = {
  set<K extends StoredKey>(key: K, value: StoredValues[K], lifetime?: number) {
    storage.setItem(key, value)
    setLifetime(key, lifetime)
  },
  get<K extends StoredKey>(key: K): StoredValues[K] | undefined {
    if (hasExpired(key)) {
      Cache.clear(key)
      return undefined
    }
    const value = storage.getItem(key)
    return value === '' || value === null ? undefined : value
  },
  has: (key: StoredKey) => Cache.get(key) !== undefined,
  clear(key: StoredKey) {
    storage.removeItem(key)
    setLifetime(key)
  },
  getItem: <K extends StoredKey>(key: K) => Cache.get(key),
  setItem<K extends StoredKey>({ name, value, expires }: { name: K; value: StoredValues[K]; expires: number }) {
    Cache.set(name, value, expires)
  },
}

/** Stores the phone's last known position. */
export const locationCache = {
  cacheLocation(latitude: number, longitude: number) {
    storage.setItem(CacheKeys.LOCATION, { latitude, longitude, timestamp: Date.now() })
  },
  getCachedLocation: () => storage.getItem(CacheKeys.LOCATION) || null,
  clearCachedLocation: () => storage.removeItem(CacheKeys.LOCATION),
  isLocationExpired(maxAge: number = CACHE_DURATIONS.LOCATION) {
    const location = locationCache.getCachedLocation()
    return !location || !(Math.abs(Date.now() - location.timestamp) <= maxAge)
  },
}

/** Values that depend on language and region, by the names that `CacheManager` accepts. */
const REGIONAL_KEYS = {
  DEFAULT_COUNTRY: CacheKeys.DEFAULT_COUNTRY,
  USER_SELECTED_CITY: CacheKeys.USER_SELECTED_CITY,
  AUTO_CITY: CacheKeys.AUTO_CITY,
  HISTORY_CITY_LIST: CacheKeys.HISTORY_CITY_LIST,
  PLATFORM: CacheKeys.PLATFORM,
  CITY_LIST: 'cityList',
  SELECTED_COUNTRY: 'selectedCountry',
} as const satisfies Record<string, StoredKey>

function getRegionalKey(name: string): StoredKey | undefined {
  if (Object.hasOwn(REGIONAL_KEYS, name)) return REGIONAL_KEYS[name as keyof typeof REGIONAL_KEYS]
  console.warn(`CacheManager: 未知的 key -> ${name}`)
  return undefined
}

/** Reads, writes and clears stored values that depend on the region, by their name in `REGIONAL_KEYS`. */
export const CacheManager = {
  /** Deletes lists in the old language when the language changes. The user's city and calling code stay. */
  clearAll() {
    for (const key of ['HISTORY_CITY_LIST', 'PLATFORM', 'cityList', 'selectedCountry'] as const) storage.removeItem(key)
    Cache.clear('countryList')
  },
  clear(name: string) {
    const key = getRegionalKey(name)
    if (key) storage.removeItem(key)
  },
  set(name: string, value: StoredValues[StoredKey]) {
    const key = getRegionalKey(name)
    if (key) storage.setItem(key, value)
  },
  get(name: string) {
    const key = getRegionalKey(name)
    return key ? storage.getItem(key) : null
  },
}
