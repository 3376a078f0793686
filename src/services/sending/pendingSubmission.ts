import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { isPageOfCurrentUser, useAppStore } from '@/store/app'
import { showModal, type ModalOptions } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { onPageShow, usePage, useTimers } from '@/utils/screen/page'
import {
  createUserChangedError,
  getErrorMessage,
  isRefused,
  mayHaveArrived,
  NotSentError,
  RefusedError,
  ResponseTimeoutError,
  UnconfirmedError,
  isAborted,
} from '@/utils/server/errors'
import { getServerTime } from '@/utils/server/clock'
import { findPreviousResult, sendOnce } from '@/utils/server/sendOnce'
import { storage } from '@/utils/storage/cache'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

/** How to find out whether a submission has arrived although its response was lost: the server's list then contains a new row for it. */
export interface PendingSubmissionOptions<Row> {
  kind: SentNote['kind']
  /** Loads the newest rows of the list. */
  fetchRows: () => Promise<Row[]>
  /** Returns a key of the row that stays the same when its status changes. */
  getKey: (row: Row) => string
  /** Whether the submission can have created this row. */
  isMatch: (row: Row, note: SentNote) => boolean
  /** Only for `pay`: loads the row with the id `made`. Throws a `RefusedError` if it was cancelled. */
  fetchRow?: (made: string) => Promise<Row>
  /**
   * For submissions that the server merges if they are sent twice (shop orders): a repeated attempt continues with the unfinished row of the first one,
   * without asking the user. `fetchRows` must return only unfinished rows, so a missing row does not prove that nothing has arrived.
   */
  repeatable?: boolean
  /** Opens a row for the user. The submission is passed too, because the row may lack the currency. */
  open?: (row: Row, note: Submission) => void
}

/** How long a server may take to carry out a request after it, or its gateway, has not responded in time. */
const MAX_PROCESSING_MS = 300_000

/** How often a visible screen checks submissions whose outcome is unknown. */
const CHECK_INTERVAL_MS = 20_000

type Submission = Pick<SentNote, 'amount' | 'currency' | 'of'>

type Outcome<R, Row> =
  /** The server responded. */
  | { kind: 'answered'; answer: R }
  /** The response was lost, but this row shows that the request has arrived. */
  | { kind: 'found'; row: Row }
  /** Nothing was sent: the user has learnt of an earlier submission and did not want another one. */
  | { kind: 'earlier'; row?: Row }

const TITLE_KEYS = { payout: 'sending.payout', transfer: 'sending.transfer', booking: 'sending.booking', order: 'sending.order' } as const

/** A note describes a submission whose outcome is unknown. It is stored on this phone before the request is sent. */
const getStoredNotes = () => storage.getItem('sent_unanswered') || []
const storeNotes = (notes: SentNote[]) => (notes.length ? storage.setItem('sent_unanswered', notes) : storage.removeItem('sent_unanswered'))
const isSameNote = (a: SentNote, b: SentNote) => a.kind === b.kind && a.uid === b.uid && a.at === b.at
const removeNote = (note: SentNote) => storeNotes(getStoredNotes().filter(other => !isSameNote(other, note)))

/** Submissions that are being sent, by kind. The user learns their outcome from the screen that sends them. */
const runningSubmissions = new Map<SentNote['kind'], Promise<unknown>>()
/** The field `at` of notes whose payment is in progress. The user learns their outcome from the screen that pays. */
const notesInPayment = new Set<number>()

/**
 * Sends payouts, transfers, bookings, orders and payments, and never sends anything again by itself. If a response is lost, checks whenever the screen is
 * shown whether the submission has arrived, and tells the user. Before a similar submission, asks the user if the outcome of the first one is unknown.
 */
export function usePendingSubmission<Row>({ kind, fetchRows, getKey, isMatch, repeatable, fetchRow, open }: PendingSubmissionOptions<Row>) {
  const store = useAppStore()
  const { page, isVisible } = usePage()
  const getOwnNotes = () => getStoredNotes().filter(note => note.kind === kind && note.uid === String(store.uid) && !notesInPayment.has(note.at))

  /**
   * Returns the row that a submission has created, or undefined if there is none. For a payment, returns the order to be paid, or undefined if it was
   * cancelled. Throws if the server cannot be reached.
   */
  async function findArrivedRow(note: SentNote) {
    if (note.made) {
      return fetchRow!(note.made).catch(error => {
        if (!(error instanceof RefusedError)) throw error
        return undefined
      })
    }
    const otherKeys = [...note.before]
    const newRows = (await fetchRows()).filter(row => {
      const index = otherKeys.indexOf(getKey(row))
      if (index >= 0) otherKeys.splice(index, 1)
      return index < 0
    })
    return newRows.find(row => isMatch(row, note))
  }

  /** Looks for the row of an earlier submission. Returns undefined if it has not arrived, and null if it may still arrive. */
  async function findOutcome(note: SentNote) {
    const row = await findPreviousResult(() => findArrivedRow(note))
    // a payout or transfer may still be carried out after a timeout; bookings and orders are paid later, so a second one can be cancelled
    const movesMoney = kind === 'payout' || kind === 'transfer'
    const mayStillArrive = movesMoney && note.isSlow && getServerTime() < note.at + MAX_PROCESSING_MS
    return row ?? (mayStillArrive ? null : undefined)
  }

  const showNoteDialog = ({ amount, currency, at }: SentNote, text: 'arrived' | 'missing' | 'notWaiting' | 'unsure', options?: ModalOptions) =>
    showModal({
      title: t(TITLE_KEYS[kind], { amount: formatMoney(amount, currency) }),
      content: t(`sending.${text}`, { day: formatDateTime(at) }),
      showCancel: Boolean(options),
      ...options,
    })

  /** Checks all submissions of the user whose outcome is unknown, and shows it. */
  async function checkOwnNotes() {
    if (runningSubmissions.has(kind)) return
    for (const note of getOwnNotes()) {
      const row = await findOutcome(note).catch(() => null)
      // stop if the outcome is still unknown, the user has left the screen, or the outcome is shown elsewhere
      if (row === null || runningSubmissions.has(kind) || !isVisible.value || !getOwnNotes().some(other => isSameNote(other, note))) return
      removeNote(note)
      if (!row) await showNoteDialog(note, repeatable ? 'notWaiting' : 'missing')
      else if (!open) await showNoteDialog(note, 'arrived')
      else if (await showNoteDialog(note, 'arrived', { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') })) open(row, note)
    }
  }
  onPageShow(checkOwnNotes)
  useEvent('network-ready', checkOwnNotes)
  useTimers().every(CHECK_INTERVAL_MS, () => isVisible.value && getOwnNotes().length && void checkOwnNotes())

  /** Before sending: if an earlier submission may have been the same, finds out its outcome and asks the user. Returns an outcome if nothing must be sent. */
  async function resolvePrevious({ of, amount, currency }: Submission): Promise<Outcome<never, Row> | undefined> {
    // after a restart of the app, the same order has another `of`, so orders are also recognised by their amount
    for (const note of getOwnNotes().filter(note => note.of === of || (repeatable && note.amount === amount))) {
      const isSameSubmission = repeatable && note.of === of
      const row = await findOutcome(note).catch(error => {
        if (isSameSubmission) throw error
        return null
      })
      if (isSameSubmission && row) {
        removeNote(note)
        return { kind: 'found', row }
      }
      const confirmText = amount === note.amount ? t('sending.another') : t('sending.other', { amount: formatMoney(amount, currency) })
      const isConfirmed = row === undefined || (await showNoteDialog(note, row ? 'arrived' : 'unsure', { confirmText, cancelText: t('sending.leave') }))
      // keep the note if its outcome is still unknown
      if (row !== null) removeNote(note)
      if (!isConfirmed) return { kind: 'earlier', row: row ?? undefined }
    }
    return undefined
  }

  async function sendTracked<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
    const previous = await resolvePrevious(submission)
    if (previous) return previous
    const existingRows = await fetchRows().catch(error => {
      // without the current rows, a new one could not be recognised after a lost response: so nothing is sent, and the error says that
      throw mayHaveArrived(error) ? new NotSentError(getErrorMessage(error), { cause: error }) : error
    })
    // if another user has signed in meanwhile, the request would be sent in their name
    if (!isPageOfCurrentUser(page)) throw createUserChangedError()
    const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: existingRows.map(getKey) }
    storeNotes([...getStoredNotes(), note])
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
      // aborted because another user has signed in: the note is checked when its user signs in again
      if (isAborted(error)) throw error
      if (mayHaveArrived(error)) {
        const cause = error instanceof UnconfirmedError ? error.cause : error
        if (cause instanceof ResponseTimeoutError) storeNotes(getStoredNotes().map(other => (isSameNote(other, note) ? { ...other, isSlow: true } : other)))
        throw new Error(t('sending.noAnswer'), { cause: error })
      }
      removeNote(note)
      throw error
    }
  }

  return {
    /**
     * Sends a submission, unless an earlier one makes it unnecessary or the user then decides against it (see `Outcome`). Throws if the server refuses
     * it, or if the outcome is unknown.
     */
    async send<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
      const previousSubmission = runningSubmissions.get(kind)
      const sending = (async () => {
        await previousSubmission?.catch(() => {})
        return sendTracked(submission, send)
      })()
      runningSubmissions.set(kind, sending)
      return sending.finally(() => runningSubmissions.get(kind) === sending && runningSubmissions.delete(kind))
    },
    /** Pays for something that was created before, whose id is `made`. If the outcome is unknown, the user learns it later, even after a restart. */
    async pay<R>(submission: Submission & { made: string }, pay: () => Promise<R>) {
      const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: [] }
      notesInPayment.add(note.at)
      storeNotes([...getStoredNotes().filter(({ made }) => made !== submission.made), note])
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
