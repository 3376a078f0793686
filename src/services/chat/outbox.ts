import { shallowReactive } from 'vue'
import { startingWith } from '@/platform/recordStore'
import { wait } from '@/utils/screen/wait'
import { serverNow } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'
import { inputStore, onInputDeleted } from '@/utils/storage/userInput'
import type { Place } from './chatMessages'
import { inOrder, isNamed, isUnsent, type Written } from './messages'
import { personOf } from './support'

/** How long a screen waits for a phone that does not say what it has kept. */
export const PATIENCE = 1000
const IDLE = 30 * 86_400_000

const disk = inputStore<Written>('unsent')
/** What was written in this run of the app, and what earlier ones could not send. */
const written = shallowReactive(new Map<Id, Written>())
const reads = new Map<string, Promise<void>>()
onInputDeleted(user => written.forEach(({ uid }, key) => uid === user && written.delete(key)))

async function read(uid: string) {
  for (const message of await disk.list({ within: startingWith(uid) })) {
    if (written.has(message.key)) continue
    if (message.writtenAt < serverNow() - IDLE) void disk.delete([uid, message.key])
    // the app ended while it was on its way
    else written.set(message.key, message.status === 'SENDING' ? { ...message, status: 'FAILED', mayHaveArrived: true } : message)
  }
}

/** Settles when the phone has told what it could not send for a user, or takes too long. */
export function loadWritten(uid: string) {
  if (!reads.has(uid)) reads.set(uid, read(uid))
  return Promise.race([reads.get(uid), wait(PATIENCE)])
}

/** Keeps a message in its present state. One that the server has named is on this phone as any other. */
export function keepWritten(message: Written) {
  written.set(message.key, message)
  if (isNamed(message)) void disk.delete([message.uid, message.key])
  else void disk.put([message.uid, message.key], message)
}

export const findWritten = (key: Id) => written.get(key)

export const writtenBy = (uid: string) => [...written.values()].filter(message => message.uid === uid).sort(inOrder)
export const writtenIn = ({ uid, userId }: Place) => writtenBy(uid).filter(({ to }) => personOf(to) === personOf(userId))
export const unsentBy = (uid: string) => writtenBy(uid).filter(isUnsent)
