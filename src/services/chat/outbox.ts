import { shallowReactive } from 'vue'
import { createPrefixRange } from '@/platform/recordStore'
import { wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { getInputStore, onInputDeleted } from '@/utils/storage/userInput'
import type { ChatKey } from './chatMessages'
import { compareMessages, hasServerId, isUnsent, type Written } from './messages'
import { getContactId } from './support'

/** How long a screen waits for a phone that does not say what it has kept. */
export const STORAGE_TIMEOUT_MS = 1000
const MAX_UNSENT_AGE_MS = 30 * 86_400_000

const disk = getInputStore<Written>('unsent')
/** What was written in this run of the app, and what earlier ones could not send. */
const written = shallowReactive(new Map<Id, Written>())
const reads = new Map<string, Promise<void>>()
onInputDeleted(user => written.forEach(({ uid }, key) => uid === user && written.delete(key)))

async function read(uid: string) {
  for (const message of await disk.list({ keyRange: createPrefixRange(uid) })) {
    if (written.has(message.key)) continue
    if (message.writtenAt < getServerTime() - MAX_UNSENT_AGE_MS) void disk.delete([uid, message.key])
    // the app ended while it was on its way
    else written.set(message.key, message.status === 'SENDING' ? { ...message, status: 'FAILED', mayHaveArrived: true } : message)
  }
}

/** Settles when the phone has told what it could not send for a user, or takes too long. */
export function loadOutbox(uid: string) {
  if (!reads.has(uid)) reads.set(uid, read(uid))
  return Promise.race([reads.get(uid), wait(STORAGE_TIMEOUT_MS)])
}

/** Keeps a message in its present state. One that the server has named is on this phone as any other. */
export function storeOutgoing(message: Written) {
  written.set(message.key, message)
  if (hasServerId(message)) void disk.delete([message.uid, message.key])
  else void disk.put([message.uid, message.key], message)
}

export const findOutgoing = (key: Id) => written.get(key)

export const getOutgoingOfUser = (uid: string) => [...written.values()].filter(message => message.uid === uid).sort(compareMessages)
export const getOutgoingOfChat = ({ uid, userId }: ChatKey) => getOutgoingOfUser(uid).filter(({ to }) => getContactId(to) === getContactId(userId))
export const getUnsentOfUser = (uid: string) => getOutgoingOfUser(uid).filter(isUnsent)
