import type { InputStoreName } from '@/config/stored/personal'
import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import { userId } from '@/utils/server/session'
import { Cache, storage } from './cache'

/** Keys of submitted certifications and of the links to saved itineraries, stored with the user's id appended. */
const KEYS_BY_USER = ['sentBuyerCert', 'sentSupplierCert', 'saved_trips'] as const

/** Adds the user's id to keys that earlier versions stored without one. */
function addOwner(store: IDBObjectStore) {
  const owner = String(userId.value ?? Cache.get('lastUid') ?? '')
  const [keys, values] = [store.getAllKeys(), store.getAll()]
  values.onsuccess = () =>
    keys.result.forEach((key, index) => {
      store.delete(key)
      store.put(values.result[index], [owner, key].flat())
    })
  return owner
}

function upgradeForms(store: IDBObjectStore) {
  const owner = addOwner(store)
  // earlier versions stored the answers of the trader survey under a separate key
  const { uid = owner, answers } = storage.getItem('survey_progress_trader') || {}
  if (answers) store.put({ field: 'answers', value: answers }, [String(uid), '/pages/survey/trader/index', 'answers'])
  storage.removeItem('survey_progress_trader')
  for (const key of KEYS_BY_USER) {
    const value = storage.getItem(key)
    if (value) storage.setItem(`${key}_${owner}`, value)
    storage.removeItem(key)
  }
}

const stores = {
  forms: openRecordStore('forms', { version: 2, upgrade: upgradeForms }),
  drafts: openRecordStore('drafts', { version: 2, upgrade: addOwner }),
  unsent: openRecordStore('unsent'),
} satisfies Record<InputStoreName, object>

/**
 * Returns a store for input that has not reached the server. Each key begins with the user's id, or with an empty text
 * for a guest. The input remains after a sign-out and is never shown to other users.
 */
export const getInputStore = <T>(name: InputStoreName) => stores[name] as ReturnType<typeof openRecordStore<T>>

/**
 * Upgrades the input that an earlier version of the app has stored, by opening its stores. Called at startup, before
 * another user can sign in, because the input is assigned to the current one.
 */
export const upgradeStoredInput = () => Promise.all(Object.values(stores).map(store => store.count()))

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
