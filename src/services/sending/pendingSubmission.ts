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
const write = (all: SentNote[]) => (all.length ? storage.setItem('sent_unanswered', all) : storage.removeItem('sent_unanswered'))
const isSame = (a: SentNote, b: SentNote) => a.kind === b.kind && a.uid === b.uid && a.at === b.at
const drop = (note: SentNote) => write(notes().filter(one => !isSame(one, note)))

/** Submissions in progress, by kind. They report their own outcome. */
const running = new Map<SentNote['kind'], Promise<unknown>>()
/** Notes (by their time) of payments in progress, whose screen reports the outcome. */
const followed = new Set<number>()

/**
 * Sends payments, bookings and orders without duplicates. A note of each submission is stored until its outcome is known.
 * When the screen is shown again, unresolved notes are checked against the server (never sent again) and the user is informed.
 */
export function usePendingSubmission<Row>({ kind, fetchRows: fetchRows, getKey: getKey, isMatch: isMatch, repeatable, fetchRow: rowOf, open }: PendingSubmissionOptions<Row>) {
  const store = useAppStore()
  const { page, isVisible: isVisible } = usePage()
  const mine = () => notes().filter(note => note.kind === kind && note.uid === String(store.uid) && !followed.has(note.at))

  /** Returns the row that the submission created, if any. Throws if the server cannot be reached. */
  async function arrival(note: SentNote) {
    if (note.made) {
      return rowOf!(note.made).catch(failure => {
        if (!(failure instanceof RefusedError)) throw failure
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

  const say = ({ amount, currency, at }: SentNote, text: 'arrived' | 'missing' | 'notWaiting' | 'unsure', options?: ModalOptions) =>
    showModal({ title: t(TITLES[kind], { amount: money(amount, currency) }), content: t(`sending.${text}`, { day: formatDateTime(at) }), showCancel: Boolean(options), ...options })

  /** Checks unresolved submissions and shows their outcome. */
  async function look() {
    if (running.has(kind)) return
    for (const note of mine()) {
      const row = await findPreviousResult(() => arrival(note)).catch(() => null)
      // still unknown (checked again later), or already reported by another screen
      if (row === null || running.has(kind) || !isVisible.value || !mine().some(one => isSame(one, note))) return
      drop(note)
      if (!row) await say(note, repeatable ? 'notWaiting' : 'missing')
      else if (!open) await say(note, 'arrived')
      else if (await say(note, 'arrived', { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') })) open(row, note)
    }
  }
  onPageShow(look)
  useEvent('network-ready', look)

  /** Resolves earlier submissions first. Returns an outcome if nothing more should be sent. */
  async function resolvePrevious({ of, amount, currency }: Submission): Promise<Outcome<never, Row> | undefined> {
    // after an app restart, the same order has a new `of`, so the amount is compared too
    for (const note of mine().filter(note => note.of === of || (repeatable && note.amount === amount))) {
      const isOne = repeatable && note.of === of
      const row = await findPreviousResult(() => arrival(note)).catch(failure => {
        if (isOne) throw failure
        return null
      })
      if (isOne && row) {
        drop(note)
        return { kind: 'found', row }
      }
      const confirmText = amount === note.amount ? t('sending.another') : t('sending.other', { amount: money(amount, currency) })
      const goesOn = row === undefined || (await say(note, row ? 'arrived' : 'unsure', { confirmText, cancelText: t('sending.leave') }))
      // a note whose outcome is still unknown is kept and checked later
      if (row !== null) drop(note)
      if (!goesOn) return { kind: 'earlier', row: row ?? undefined }
    }
    return undefined
  }

  async function sendNoted<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
    const settled = await resolvePrevious(submission)
    if (settled) return settled
    const before = await fetchRows().catch(failure => {
      // without the current rows, a lost response could not be resolved later, so nothing is sent
      throw mayHaveArrived(failure) ? new NotSentError(getErrorMessage(failure), { cause: failure }) : failure
    })
    // otherwise the request would be sent with another user's token
    if (!isPageOfCurrentUser(page)) throw createUserChangedError()
    const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: before.map(getKey) }
    write([...notes(), note])
    try {
      const outcome = await sendOnce(
        async () => ({ kind: 'answered' as const, answer: await send() }),
        async () => {
          const row = await arrival(note)
          return row && { kind: 'found' as const, row }
        },
      )
      drop(note)
      return outcome
    } catch (failure) {
      // aborted, for example by signing out: the note is checked after the next sign-in
      if (isAborted(failure)) throw failure
      if (mayHaveArrived(failure)) throw new Error(t('sending.noAnswer'), { cause: failure })
      drop(note)
      throw failure
    }
  }

  return {
    /** Throws if the server refused, or if the outcome is unknown; in that case the note is kept. */
    async send<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
      const before = running.get(kind)
      const sending = (async () => {
        await before?.catch(() => {})
        return sendNoted(submission, send)
      })()
      running.set(kind, sending)
      return sending.finally(() => running.get(kind) === sending && running.delete(kind))
    },
    /** Pays for a created submission. The note lets the app report the outcome even after a restart. */
    async pay<R>(submission: Submission & { made: string }, pay: () => Promise<R>) {
      const note: SentNote = { kind, uid: String(store.uid), at: getServerTime(), ...submission, before: [] }
      followed.add(note.at)
      write([...notes().filter(({ made }) => made !== submission.made), note])
      try {
        const outcome = await pay()
        drop(note)
        return outcome
      } catch (failure) {
        if (isRefused(failure) || failure instanceof NotSentError) drop(note)
        throw failure
      } finally {
        followed.delete(note.at)
      }
    },
  }
}
