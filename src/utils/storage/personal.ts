import type { OfUser } from '@/config/stored'
import { personal, tokenKeys, type RecordStoreName } from '@/config/stored/personal'
import { deleteRecordStore } from '@/platform/recordStore'
import { platformStorage } from '@/platform/storage'
import { Cache } from './cache'

const clearHandlers = new Map<() => void, RecordStoreName | undefined>()

/**
 * Registers a function that clears a module's in-memory data: see `clearUserData`. Stored data is deleted by the key
 * lists in `config/stored/personal.ts`, because the module may not be loaded. With `store`, the data is a copy of that
 * record store and is kept as long as it.
 */
export const clearOnUserChange = (clearData: () => void, store?: RecordStoreName) =>
  void clearHandlers.set(clearData, store)

/**
 * Deletes the user's data on this phone, except unsent input and the given keys and record stores. Called when the user
 * signs out or deletes their data, and when another user signs in, but not when the session expires.
 */
export function clearUserData(kept: readonly (keyof OfUser | RecordStoreName)[] = []) {
  const isDeleted = (name?: keyof OfUser | RecordStoreName) => !name || !kept.includes(name)
  personal.keysOf(platformStorage.keys()).filter(isDeleted).forEach(Cache.clear)
  personal.records.filter(isDeleted).forEach(deleteRecordStore)
  clearHandlers.forEach((store, clearData) => isDeleted(store) && clearData())
}

/** Deletes the tokens for the AI-travel service, not the sign-in token. */
export const clearAiTravelTokens = () => tokenKeys.forEach(Cache.clear)
