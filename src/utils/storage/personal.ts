import { personal, tokens } from '@/config/stored/personal'
import { deleteRecordStore } from '@/platform/recordStore'
import { platformStorage } from '@/platform/storage'
import { Cache } from './cache'

const inMemory = new Set<() => void>()

/**
 * For what a module keeps in memory of the signed-in user: it is called when another one signs in. What is kept on
 * the phone goes without a word of the module, whose code may not be loaded: it stands in `config/stored/personal.ts`.
 */
export const clearOnUserChange = (forget: () => void) => void inMemory.add(forget)

export function clearUserData() {
  personal.keysOf(platformStorage.keys()).forEach(Cache.clear)
  personal.records.forEach(deleteRecordStore)
  inMemory.forEach(forget => forget())
}

export const clearTokens = () => tokens.forEach(Cache.clear)
