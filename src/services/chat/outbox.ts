import { shallowReactive } from 'vue'
import { createPrefixRange } from '@/platform/recordStore'
import { wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { getInputStore, onInputDeleted } from '@/utils/storage/userInput'
import type { ChatParticipants } from './chatMessages'
import { compareMessages, hasServerId, isUnsent, type Written } from './messages'
import { getContactId } from './support'

/** How long a screen waits for the phone's storage before it shows what it has. */
export const STORAGE_TIMEOUT_MS = 1000
const MAX_UNSENT_AGE_MS = 30 * 86_400_000

const unsentStore = getInputStore<Written>('unsent')
/** All messages written since the app was started, by their `key`, and unsent ones from before. */
const outgoingMessages = shallowReactive(new Map<Id, Written>())
const loadingByUser = new Map<string, Promise<void>>()
onInputDeleted(user => outgoingMessages.forEach(({ uid }, key) => uid === user && outgoingMessages.delete(key)))

async function readUnsent(uid: string) {
  for (const message of await unsentStore.list({ keyRange: createPrefixRange(uid) })) {
    if (outgoingMessages.has(message.key)) continue
    if (message.writtenAt < getServerTime() - MAX_UNSENT_AGE_MS) void unsentStore.delete([uid, message.key])
    // the app was closed while sending
    else
      outgoingMessages.set(
        message.key,
        message.status === 'SENDING' ? { ...message, status: 'FAILED', mayHaveArrived: true } : message,
      )
  }
}

/** Loads a user's unsent messages from the phone's storage. Also resolves if that takes too long. */
export function loadOutbox(uid: string) {
  if (!loadingByUser.has(uid)) loadingByUser.set(uid, readUnsent(uid))
  return Promise.race([loadingByUser.get(uid), wait(STORAGE_TIMEOUT_MS)])
}

/**
 * Updates a message written on this phone. Until it has arrived, it is also saved in the phone's storage; afterwards,
 * `chatMessages.ts` does that.
 */
export function storeOutgoingMessage(message: Written) {
  outgoingMessages.set(message.key, message)
  if (hasServerId(message)) void unsentStore.delete([message.uid, message.key])
  else void unsentStore.put([message.uid, message.key], message)
}

export const findOutgoingMessage = (key: Id) => outgoingMessages.get(key)

/**
 * Returns all messages that the user has written since the app was started, also those that have arrived, and unsent
 * ones from before.
 */
export const getOutgoingMessagesOfUser = (uid: string) =>
  [...outgoingMessages.values()].filter(message => message.uid === uid).sort(compareMessages)
export const getOutgoingMessagesOfChat = ({ uid, userId }: ChatParticipants) =>
  getOutgoingMessagesOfUser(uid).filter(({ to }) => getContactId(to) === getContactId(userId))
/** Returns the user's messages that are being sent or could not be sent. */
export const getUnsentMessagesOfUser = (uid: string) => getOutgoingMessagesOfUser(uid).filter(isUnsent)
