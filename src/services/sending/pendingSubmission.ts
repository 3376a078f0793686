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

/** How the server's own list tells whether something of this kind has arrived there. */
export interface PendingSubmissionOptions<Row> {
  kind: SentNote['kind']
  /** The newest rows. */
  fetchRows: () => Promise<Row[]>
  /** What a row is known by, whatever becomes of it later. */
  getKey: (row: Row) => string
  /** Whether a row can be what was sent. */
  isMatch: (row: Row, note: SentNote) => boolean
  /** What has arrived under this name, for what is paid after that; refused where it has been cancelled. */
  fetchRow?: (made: string) => Promise<Row>
  /** The same may go out again: the server makes one of both. The rows are only those that wait for something. */
  repeatable?: boolean
  /** Leads to what has arrived, which may not say in which currency it was sent. */
  open?: (row: Row, note: Submission) => void
}

type Submission = Pick<SentNote, 'amount' | 'currency' | 'of'>

/** How a submission has ended. */
type Outcome<R, Row> =
  /** The server's answer. */
  | { kind: 'answered'; answer: R }
  /** The answer was lost; the row shows that it has arrived. */
  | { kind: 'found'; row: Row }
  /** The user heard of an earlier one, and leaves it at that: nothing was sent. */
  | { kind: 'earlier'; row?: Row }

const TITLES = { payout: 'sending.payout', transfer: 'sending.transfer', booking: 'sending.booking', order: 'sending.order' } as const

const notes = () => storage.getItem('sent_unanswered') || []
const write = (all: SentNote[]) => (all.length ? storage.setItem('sent_unanswered', all) : storage.removeItem('sent_unanswered'))
const isSame = (a: SentNote, b: SentNote) => a.kind === b.kind && a.uid === b.uid && a.at === b.at
const drop = (note: SentNote) => write(notes().filter(one => !isSame(one, note)))

/** Still being sent or asked about: they tell themselves how it ends. */
const running = new Map<SentNote['kind'], Promise<unknown>>()
/** Notes of what is being paid now: its screen tells how that ends. */
const followed = new Set<number>()

/**
 * Money, bookings and orders, which must not go out twice. A note of each stays on the phone until its outcome is known;
 * it only asks, and never sends. Whoever comes back to the screen hears what became of it.
 */
export function usePendingSubmission<Row>({ kind, fetchRows: fetchRows, getKey: getKey, isMatch: isMatch, repeatable, fetchRow: rowOf, open }: PendingSubmissionOptions<Row>) {
  const store = useAppStore()
  const { page, isVisible: isVisible } = usePage()
  const mine = () => notes().filter(note => note.kind === kind && note.uid === String(store.uid) && !followed.has(note.at))

  /** The row that came since, if there is one. Fails while nobody can tell. */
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

  /** Tells what has become known since. */
  async function look() {
    if (running.has(kind)) return
    for (const note of mine()) {
      const row = await findPreviousResult(() => arrival(note)).catch(() => null)
      // asked about again later, or told by another screen meanwhile
      if (row === null || running.has(kind) || !isVisible.value || !mine().some(one => isSame(one, note))) return
      drop(note)
      if (!row) await say(note, repeatable ? 'notWaiting' : 'missing')
      else if (!open) await say(note, 'arrived')
      else if (await say(note, 'arrived', { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') })) open(row, note)
    }
  }
  onPageShow(look)
  useEvent('network-ready', look)

  /** What went out before and is still open comes first. Gives what it came to where the user wants no more than that. */
  async function resolvePrevious({ of, amount, currency }: Submission): Promise<Outcome<never, Row> | undefined> {
    // whoever has closed the app begins the same order anew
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
      // what nobody can tell yet is told later, whatever else is sent now
      if (row !== null) drop(note)
      if (!goesOn) return { kind: 'earlier', row: row ?? undefined }
    }
    return undefined
  }

  async function sendNoted<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
    const settled = await resolvePrevious(submission)
    if (settled) return settled
    const before = await fetchRows().catch(failure => {
      // without them nobody could tell later: nothing goes out
      throw mayHaveArrived(failure) ? new NotSentError(getErrorMessage(failure), { cause: failure }) : failure
    })
    // another user's sign-in would pay for it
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
      // their next sign-in asks for it
      if (isAborted(failure)) throw failure
      if (mayHaveArrived(failure)) throw new Error(t('sending.noAnswer'), { cause: failure })
      drop(note)
      throw failure
    }
  }

  return {
    /** Fails when it was refused, or when nobody knows: the note stays then. */
    async send<R>(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
      const before = running.get(kind)
      const sending = (async () => {
        await before?.catch(() => {})
        return sendNoted(submission, send)
      })()
      running.set(kind, sending)
      return sending.finally(() => running.get(kind) === sending && running.delete(kind))
    },
    /** Pays what has arrived. Whoever closes the app meanwhile, and begins anew, hears of it first. */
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
