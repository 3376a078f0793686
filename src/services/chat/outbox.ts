import { shallowReactive } from 'vue'
import { createPrefixRange } from '@/platform/recordStore'
import { wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { getInputStore, onInputDeleted } from '@/utils/storage/userInput'
import type { ChatKey } from './chatMessages'
import { compareMessages, hasServerId, isUnsent, type Written } from './messages'
import { getContactId } from './support'

/** How long a screen waits for stored messages. */
export const STORAGE_TIMEOUT_MS = 1000
const MAX_UNSENT_AGE_MS = 30 * 86_400_000

const unsentStore = getInputStore<Written>('unsent')
/** Messages written since the app started, and unsent ones from before. */
const written = shallowReactive(new Map<Id, Written>())
const reads = new Map<string, Promise<void>>()
onInputDeleted(user => written.forEach(({ uid }, key) => uid === user && written.delete(key)))

async function readUnsent(uid: string) {
  for (const message of await unsentStore.list({ keyRange: createPrefixRange(uid) })) {
    if (written.has(message.key)) continue
    if (message.writtenAt < getServerTime() - MAX_UNSENT_AGE_MS) void unsentStore.delete([uid, message.key])
    // the app was closed while sending
    else written.set(message.key, message.status === 'SENDING' ? { ...message, status: 'FAILED', mayHaveArrived: true } : message)
  }
}

/** Loads a user's unsent messages. Resolves after a timeout at the latest. */
export function loadOutbox(uid: string) {
  if (!reads.has(uid)) reads.set(uid, readUnsent(uid))
  return Promise.race([reads.get(uid), wait(STORAGE_TIMEOUT_MS)])
}

/** Stores the current state of a message. Once it has an id from the server, it is stored with the other messages instead. */
export function storeOutgoing(message: Written) {
  written.set(message.key, message)
  if (hasServerId(message)) void unsentStore.delete([message.uid, message.key])
  else void unsentStore.put([message.uid, message.key], message)
}

export const findOutgoing = (key: Id) => written.get(key)

export const getOutgoingOfUser = (uid: string) => [...written.values()].filter(message => message.uid === uid).sort(compareMessages)
export const getOutgoingOfChat = ({ uid, userId }: ChatKey) => getOutgoingOfUser(uid).filter(({ to }) => getContactId(to) === getContactId(userId))
export const getUnsentOfUser = (uid: string) => getOutgoingOfUser(uid).filter(isUnsent)
