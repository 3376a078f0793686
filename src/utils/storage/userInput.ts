import type { InputStoreName } from '@/config/stored/personal'
import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import { storage } from './cache'

/** Keys of submitted certifications and of the links to saved itineraries, stored with the user's id appended. */
const KEYS_BY_USER = ['sentBuyerCert', 'sentSupplierCert', 'saved_trips'] as const

const stores = {
  forms: openRecordStore('forms'),
  drafts: openRecordStore('drafts'),
  unsent: openRecordStore('unsent'),
} satisfies Record<InputStoreName, object>

/**
 * Returns a store for input that has not reached the server. Each key begins with the user's id, or with an empty text
 * for a guest. The input remains after a sign-out and is never shown to other users.
 */
export const getInputStore = <T>(name: InputStoreName) => stores[name] as ReturnType<typeof openRecordStore<T>>

const deleteHandlers = new Set<(user: string) => void>()

/**
 * Calls `deleteInput` with a user's id when that user's input is deleted, for modules that also keep input in memory.
 */
export const onInputDeleted = (deleteInput: (user: string) => void) => void deleteHandlers.add(deleteInput)

/** Deletes all saved input of a user, and the links to their saved itineraries. */
export function deleteUserInput(user: string) {
  for (const store of Object.values(stores)) void store.delete(createPrefixRange(user))
  for (const key of KEYS_BY_USER) storage.removeItem(`${key}_${user}`)
  deleteHandlers.forEach(deleteInput => deleteInput(user))
}
