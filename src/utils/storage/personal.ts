import type { OfUser } from '@/config/stored'
import { personal, tokenKeys } from '@/config/stored/personal'
import { deleteRecordStore } from '@/platform/recordStore'
import { platformStorage } from '@/platform/storage'
import { Cache } from './cache'

const clearHandlers = new Set<() => void>()

/**
 * Registers a function that clears a module's in-memory data: see `clearUserData`. Stored data is deleted by the key
 * lists in `config/stored/personal.ts`, because the module may not be loaded.
 */
export const clearOnUserChange = (clearData: () => void) => void clearHandlers.add(clearData)

/**
 * Deletes the user's data on this phone, except unsent input and the given keys. Called when the user signs out or
 * deletes their data, and when another user signs in, but not when the session expires.
 */
export function clearUserData(keptKeys: (keyof OfUser)[] = []) {
  const keys = personal.keysOf(platformStorage.keys())
  keys.filter(key => !keptKeys.includes(key)).forEach(Cache.clear)
  personal.records.forEach(deleteRecordStore)
  clearHandlers.forEach(clearData => clearData())
}

/** Deletes the tokens for the AI-travel service, not the sign-in token. */
export const clearAiTravelTokens = () => tokenKeys.forEach(Cache.clear)
