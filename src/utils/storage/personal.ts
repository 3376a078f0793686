import { personal, tokens } from '@/config/stored/personal'
import { deleteRecordStore } from '@/platform/recordStore'
import { platformStorage } from '@/platform/storage'
import { Cache } from './cache'

const clearHandlers = new Set<() => void>()

/**
 * Registers a function that clears a module's in-memory data when another user signs in. Stored data is deleted by the
 * key lists in `config/stored/personal.ts`, because the module may not be loaded.
 */
export const clearOnUserChange = (clearData: () => void) => void clearHandlers.add(clearData)

export function clearUserData() {
  personal.keysOf(platformStorage.keys()).forEach(Cache.clear)
  personal.records.forEach(deleteRecordStore)
  clearHandlers.forEach(clearData => clearData())
}

export const clearTokens = () => tokens.forEach(Cache.clear)
