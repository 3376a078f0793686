import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { isPageOfCurrentUser, useAppStore } from '@/store/app'
import { showModal, type ModalOptions } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { onPageShow, usePage } from '@/utils/screen/page'
import { createUserChangedError, getErrorMessage, isRefused, mayHaveArrived, NotSentError, RefusedError, isAborted } from '@/utils/server/errors'
import { getServerTime } from '@/utils/server/clock'
import { findPreviousResult, sendOnce } from '@/utils/server/sendOnce'
import { storage } from '@/utils/storage/cache'
import { money } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

/** How to find out from the server's list whether a submission of this kind has arrived. */
export interface PendingSubmissionOptions<Row> {
  kind: SentNote['kind']
  /** Loads the newest rows. */
  fetchRows: () => Promise<Row[]>
  /** Returns a key that stays the same when the row changes. */
  getKey: (row: Row) => string
  /** Whether a row matches the submission. */
  isMatch: (row: Row, note: SentNote) => boolean
  /** Loads a row by its id, for submissions that are paid after they were created. Throws `RefusedError` if it has been cancelled. */
  fetchRow?: (made: string) => Promise<Row>
  /** Whether the same submission may be sent again because the server merges duplicates. `fetchRows` then returns pending rows only. */
  repeatable?: boolean
  /** Opens the row that was found. The row may lack the currency, so the submission is passed as well. */
  open?: (row: Row, note: Submission) => void
}

type Submission = Pick<SentNote, 'amount' | 'currency' | 'of'>

type Outcome<R, Row> =
  /** The server responded. */
  | { kind: 'answered'; answer: R }
  /** The response was lost, but the row shows that the request arrived. */
  | { kind: 'found'; row: Row }
  /** Nothing was sent: the user was shown an earlier submission and chose not to send another. */
  | { kind: 'earlier'; row?: Row }

const TITLES = { payout: 'sending.payout', transfer: 'sending.transfer', booking: 'sending.booking', order: 'sending.order' } as const

const notes = () => storage.getItem('sent_unanswered') || []
const storeNotes = (all: SentNote[]) => (all.length ? storage.setItem('sent_unanswered', all) : storage.removeItem('sent_unanswered'))
const isSame = (a: SentNote, b: SentNote) => a.kind === b.kind && a.uid === b.uid && a.at === b.at
const removeNote = (note: SentNote) => storeNotes(notes().filter(other => !isSame(other, note)))

/** Submissions in progress, by kind. They report their own outcome. */
const running = new Map<SentNote['kind'], Promise<unknown>>()
/** Notes (by their time) of payments in progress, whose screen reports the outcome. */
const notesInPayment = new Set<number>()

/**
 * Sends payments, bookings and orders without duplicates. A note of each submission is stored until its outcome is known.
 * When the screen is shown again, unresolved notes are checked against the server (never sent again) and the user is informed.
 */
export function usePendingSubmission<Row>({ kind, fetchRows, getKey, isMatch, repeatable, fetchRow, open }: PendingSubmissionOptions<Row>) {
  const store = useAppStore()
  const { page, isVisible } = usePage()
  const getOwnNotes = () => notes().filter(note => note.kind === kind && note.uid === String(store.uid) && !notesInPayment.has(note.at))

  /** Returns the row that the submission created, if any. Throws if the server cannot be reached. */
  async function findArrivedRow(note: SentNote) {
    if (note.made) {
      return fetchRow!(note.made).catch(error => {
        if (!(error instanceof RefusedError)) throw error
        return undefined
      })
    }
    const before = [...note.before]
    const fresh = (await fetchRows()).filter(row => {
      const known = before.indexOf(getKey(row))
      if (known >= 0) before.splice(known, 1)
      return known < 0
    })
    return fresh.find(row => isMatch(row, note))
  }

  const showNoteDialog = ({ amount, currency, at }: SentNote, text: 'arrived' | 'missing' | 'notWaiting' | 'unsure', options?: ModalOptions) =>
    showModal({ title: t(TITLES[kind], { amount: money(amount, currency) }), content: t(`sending.${text}`, { day: formatDateTime(at) }), showCancel: Boolean(options), ...options })

  /** Checks unresolved submissions and shows their outcome. */
  async function checkOwnNotes() {
    if (running.has(kind)) return
    for (const note of getOwnNotes()) {
      const row = await findPreviousResult(() => findArrivedRow(note)).catch(() => null)
      // still unknown (checked again later), or already reported by another screen
      if (row === null || running.has(kind) || !isVisible.value || !getOwnNotes().some(other => isSame(other, note))) return
      removeNote(note)
      if (!row) await showNoteDialog(note, repeatable ? 'notWaiting' : 'missing')
      else if (!open) await showNoteDialog(note, 'arrived')
      else if (await showNoteDialog(note, 'arrived', { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') })) open(row, note)
    }
  }
  onPageShow(checkOwnNotes)
  useEvent('network-ready', checkOwnNotes)

  /** Resolves earlier submissions first. Returns an outcome if nothing more should be sent. */
  async function resolvePrevious({ of, amount, currency }: Submission): Promise<Outcome<never, Row> | undefined> {
    // after an app restart, the same order has a new `of`, so the amount is compared too
    for (const note of getOwnNotes().filter(note => note.of === of || (repeatable && note.amount === amount))) {
      const isSameSubmission = repeatable && note.of === of
      const row = await findPreviousResult(() => findArrivedRow(note)).catch(error => {
        if (isSameSubmission) throw error
        return null
      })
      if (isSameSubmission && row) {
        removeNote(note)
        return { kind: 'found', row }
      }
      const confirmText = amount === note.amount ? t('sending.another') : t('sending.other', { amount: money(amount, currency) })
      const isConfirmed = row === undefined || (await showNoteDialog(note, row ? 'arrived' : 'unsure', { confirmText, cancelText: t('sending.leave') }))
      // a note whose outcome is still unknown is kept and checked later
      if (row !== null) removeNote(note)
      if (!isConfirmed) return { kind: 'earlier', row: row ?? undefined }
    }
    return undefined
  }

  async function sendTracked<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
    const previous = await resolvePrevious(submission)
    if (previous) return previous
    const before = await fetchRows().catch(error => {
      // without the current rows, a lost response could not be resolved later, so nothing is sent
      throw mayHaveArrived(error) ? new NotSentError(getErrorMessage(error), { cause: error }) : error
    })
    // otherwise the request would be sent with another user's token
    if (!isPageOfCurrentUser(page)) throw createUserChangedError()
    const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: before.map(getKey) }
    storeNotes([...notes(), note])
    try {
      const outcome = await sendOnce(
        async () => ({ kind: 'answered' as const, answer: await send() }),
        async () => {
          const row = await findArrivedRow(note)
          return row && { kind: 'found' as const, row }
        },
      )
      removeNote(note)
      return outcome
    } catch (error) {
      // aborted, for example by signing out: the note is checked after the next sign-in
      if (isAborted(error)) throw error
      if (mayHaveArrived(error)) throw new Error(t('sending.noAnswer'), { cause: error })
      removeNote(note)
      throw error
    }
  }

  return {
    /** Throws if the server refused, or if the outcome is unknown; in that case the note is kept. */
    async send<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
      const before = running.get(kind)
      const sending = (async () => {
        await before?.catch(() => {})
        return sendTracked(submission, send)
      })()
      running.set(kind, sending)
      return sending.finally(() => running.get(kind) === sending && running.delete(kind))
    },
    /** Pays for a created submission. The note lets the app report the outcome even after a restart. */
    async pay<R>(submission: Submission & { made: string }, pay: () => Promise<R>) {
      const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: [] }
      notesInPayment.add(note.at)
      storeNotes([...notes().filter(({ made }) => made !== submission.made), note])
      try {
        const outcome = await pay()
        removeNote(note)
        return outcome
      } catch (error) {
        if (isRefused(error) || error instanceof NotSentError) removeNote(note)
        throw error
      } finally {
        notesInPayment.delete(note.at)
      }
    },
  }
}
