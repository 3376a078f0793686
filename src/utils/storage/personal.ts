import { personal, tokens } from '@/config/stored/personal'
import { deleteRecordStore } from '@/platform/recordStore'
import { platformStorage } from '@/platform/storage'
import { Cache } from './cache'

const inMemory = new Set<() => void>()

/**
 * Registers a function that clears a module's in-memory data when another user signs in. Stored data is deleted by the
 * key lists in `config/stored/personal.ts`, because the module may not be loaded.
 */
export const clearOnUserChange = (forget: () => void) => void inMemory.add(forget)

export function clearUserData() {
  personal.keysOf(platformStorage.keys()).forEach(Cache.clear)
  personal.records.forEach(deleteRecordStore)
  inMemory.forEach(forget => forget())
}

export const clearTokens = () => tokens.forEach(Cache.clear)
