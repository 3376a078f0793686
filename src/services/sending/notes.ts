import type { SentNote } from '@/config/stored/sending'
import { isAborted, mayHaveArrived } from '@/utils/server/errors'
import { getServerTime } from '@/utils/server/clock'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'

// A note describes a submission whose outcome is unknown. It is stored on this phone before the request is sent, and
// deleted once the user knows the outcome.

/**
 * How long a server may take to carry out a request. Only after this time, a missing entry proves that the request has
 * not arrived.
 */
export const MAX_PROCESSING_MS = 300_000

/** How often to check whether a request whose outcome is unknown has arrived. */
export const CHECK_INTERVAL_MS = 20_000

const getStoredNotes = () => storage.getItem('sent_unanswered') || []
const storeNotes = (notes: SentNote[]) =>
  notes.length ? storage.setItem('sent_unanswered', notes) : storage.removeItem('sent_unanswered')
const getKey = ({ kind, uid, at }: SentNote) => `${kind} ${uid} ${at}`

/** The keys of notes whose request is in progress. The user learns their outcome from the screen that sends them. */
const notesInProgress = new Set<string>()

/** Returns the user's submissions of a kind whose outcome they do not know, oldest first. */
export const getOpenNotes = (kind: SentNote['kind']) =>
  getStoredNotes().filter(
    note => note.kind === kind && note.uid === String(userId.value) && !notesInProgress.has(getKey(note)),
  )

export const removeNote = (note: SentNote) =>
  storeNotes(getStoredNotes().filter(other => getKey(other) !== getKey(note)))

/** Called when the user learns whether an order is paid. */
export const removePaymentNotes = (orderNo: string) =>
  getOpenNotes('order')
    .filter(({ made }) => made === orderNo)
    .forEach(removeNote)

/** Changes the user's open notes of a kind. */
export function updateOpenNotes(kind: SentNote['kind'], update: (note: SentNote) => SentNote) {
  const openKeys = getOpenNotes(kind).map(getKey)
  storeNotes(getStoredNotes().map(note => (openKeys.includes(getKey(note)) ? update(note) : note)))
}

/** Sends a request with a note, which stays stored if the outcome is unknown, or if the app is closed meanwhile. */
export async function sendWithNote<T>(
  details: Omit<SentNote, 'uid' | 'at'>,
  send: (note: SentNote) => Promise<T>,
): Promise<T> {
  const note: SentNote = { ...details, uid: String(userId.value), at: getServerTime() }
  notesInProgress.add(getKey(note))
  storeNotes([...getStoredNotes(), note])
  try {
    const result = await send(note)
    removeNote(note)
    return result
  } catch (error) {
    // aborted because another user has signed in: its own user learns the outcome later
    if (!mayHaveArrived(error) && !isAborted(error)) removeNote(note)
    throw error
  } finally {
    notesInProgress.delete(getKey(note))
  }
}
