import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { isPageOfCurrentUser } from '@/store/app'
import { showModal, type ModalOptions } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { onPageShow, usePage, useTimers } from '@/utils/screen/page'
import { createUserChangedError, getErrorMessage, mayHaveArrived, NotSentError, RefusedError } from '@/utils/server/errors'
import { getServerTime } from '@/utils/server/clock'
import { findPreviousResult, sendOnce } from '@/utils/server/sendOnce'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'
import { getOpenNotes, MAX_PROCESSING_MS, removeNote, sendWithNote, updateOpenNotes } from './notes'

type Submission = Pick<SentNote, 'amount' | 'currency' | 'of' | 'input'>

/** How to find out whether a submission has arrived although its response was lost: the server's list then contains a new row for it. */
export interface PendingSubmissionOptions<Row, R> {
  kind: SentNote['kind']
  /** Loads the newest rows of the list. */
  fetchRows: () => Promise<Row[]>
  /** Returns a key of the row that stays the same when its status changes. Rows of some lists have no ids: then several can have the same key. */
  getKey: (row: Row) => string
  /** Returns the key of the row that a successful submission has created, if the response contains it. */
  getCreatedKey?: (response: R) => string | undefined
  /** Whether the submission can have created this row. */
  isMatch: (row: Row, note: SentNote) => boolean
  /** Only for orders: returns the order with the number `made` if it is paid. Throws a `RefusedError` if it no longer exists. */
  fetchPaidOrder?: (made: string) => Promise<Row | undefined>
  /**
   * For submissions that the server merges if they are sent twice (shop orders): a repeated attempt continues with the unfinished row of the first one,
   * without asking the user. `fetchRows` must return only unfinished rows, so a missing row does not prove that nothing has arrived.
   */
  repeatable?: boolean
  /** Opens a row for the user. The submission is passed too, because the row may lack the currency. */
  open?: (row: Row, note: Submission) => void
  /** Returns what the user has entered, without secrets. */
  getInput?: () => unknown
  /** Called after the user has learnt that an earlier submission has arrived. With `isInputUnchanged`, the form still contains what was sent, and must be cleared. */
  onArrived?: (isInputUnchanged: boolean) => void
}

/** How often a visible screen checks submissions whose outcome is unknown. */
const CHECK_INTERVAL_MS = 20_000

type Outcome<R, Row> =
  /** The server responded. */
  | { kind: 'answered'; answer: R }
  /** The response was lost, but this row shows that the request has arrived. */
  | { kind: 'found'; row: Row }
  /** Nothing was sent: the user has learnt of an earlier submission first. */
  | { kind: 'earlier' }

/** The outcome of an earlier submission, which the user does not know yet. Without a row, it did not arrive. */
interface News<Row> {
  note: SentNote
  row?: Row
}

const TITLE_KEYS = { payout: 'sending.payout', transfer: 'sending.transfer', booking: 'sending.booking', order: 'sending.order' } as const

/** Submissions that are being sent, by kind. The user learns their outcome from the screen that sends them. They resolve to the last one that arrived, if any. */
const runningSubmissions = new Map<SentNote['kind'], Promise<Submission | undefined>>()

/** Kinds whose open notes are being checked, or whose outcome is being shown. */
const checkedKinds = new Set<SentNote['kind']>()

const hash = (input: unknown) => [...JSON.stringify(input ?? null)].reduce((sum, letter) => (Math.imul(sum, 31) + letter.codePointAt(0)!) | 0, 0)

/**
 * Sends payouts, transfers, bookings and orders, and never sends anything again by itself. If a response is lost, checks whenever the screen is shown
 * whether the submission has arrived, and tells the user. Until they have read that, nothing else of this kind is sent.
 */
export function usePendingSubmission<Row, R = unknown>(options: PendingSubmissionOptions<Row, R>) {
  const { kind, fetchRows, getKey, getCreatedKey, isMatch, fetchPaidOrder, repeatable, open, getInput, onArrived } = options
  const { page, isVisible } = usePage()
  const getNotes = () => getOpenNotes(kind)
  /** Whether the form still contains what was sent. */
  const isInputUnchanged = ({ input }: Submission) => input === hash(getInput?.())

  /** Returns the row that proves a submission, or for a payment the paid order. Returns undefined if there is none yet. */
  async function findProof(note: SentNote, rows: Row[]) {
    if (note.made) return fetchPaidOrder!(note.made)
    const otherKeys = [...note.before]
    const newRows = rows.filter(row => {
      const index = otherKeys.indexOf(getKey(row))
      if (index >= 0) otherKeys.splice(index, 1)
      return index < 0
    })
    return newRows.filter(row => isMatch(row, note))[note.others ?? 0]
  }

  /** Deletes the note of a submission whose outcome the user knows; of a repeatable one, also the notes of its earlier attempts, which led to the same row. */
  const forget = ({ at, of }: Pick<SentNote, 'at' | 'of'>) =>
    getNotes()
      .filter(note => note.at === at || (repeatable && of !== undefined && note.of === of))
      .forEach(removeNote)

  /** One row proves only one submission: excludes the row of this one from the search for others. `key` is undefined if it is unknown. */
  function claimRow({ amount }: Submission, key: string | undefined) {
    updateOpenNotes(kind, note => {
      if (key !== undefined) return { ...note, before: [...note.before, key] }
      return note.amount === amount ? { ...note, others: (note.others ?? 0) + 1 } : note
    })
  }

  /** Returns the first submission whose outcome is certain by now. */
  async function findNews(rows: Row[]): Promise<News<Row> | undefined> {
    for (const note of getNotes()) {
      try {
        const row = await findProof(note, rows)
        if (row || getServerTime() >= note.at + MAX_PROCESSING_MS) return { note, row }
      } catch (error) {
        // the order was cancelled or deleted: there is nothing left to pay
        if (!(error instanceof RefusedError)) throw error
        removeNote(note)
      }
    }
    return undefined
  }

  /** Loads the list, and looks for an earlier submission whose outcome is certain by now. */
  async function loadRowsAndNews() {
    let rows: Row[] = []
    const load = async () => {
      rows = await fetchRows()
      return findNews(rows)
    }
    const news = getNotes().length ? await findPreviousResult(load) : await load()
    return { rows, news }
  }

  type NoteText = 'arrived' | 'justArrived' | 'missing' | 'notWaiting' | 'unsure'
  const showNoteDialog = ({ made, amount, currency, at }: Omit<SentNote, 'kind' | 'uid' | 'before'>, text: NoteText, dialogOptions?: ModalOptions) =>
    showModal({
      title: t(made ? 'sending.payment' : TITLE_KEYS[kind], { amount: formatMoney(amount, currency) }),
      content: t(`sending.${text}`, { day: formatDateTime(at) }),
      showCancel: Boolean(dialogOptions),
      ...dialogOptions,
    })

  async function showNews({ note, row }: News<Row>) {
    const isOpening = await (row
      ? showNoteDialog(note, 'arrived', open && { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') })
      : showNoteDialog(note, repeatable && !note.made ? 'notWaiting' : 'missing'))
    // not earlier: the app may be closed before the user has read it
    forget(note)
    if (!row) return
    if (!note.made) claimRow(note, getKey(row))
    onArrived?.(isInputUnchanged(note))
    if (isOpening) open?.(row, note)
  }

  /** Whether the user is about to submit something on this page. Then `send` shows the news before anything is sent. */
  const isSubmitting = () => runningSubmissions.has(kind) || page.runningRequests.size > 0
  /** Checks the user's submissions whose outcome is unknown, and shows what has become of them. */
  async function checkNotes() {
    if (checkedKinds.has(kind)) return
    checkedKinds.add(kind)
    while (getNotes().length && !isSubmitting()) {
      const { news } = await loadRowsAndNews().catch(() => ({ news: undefined }))
      if (!news || isSubmitting() || !isVisible.value || !isPageOfCurrentUser(page)) break
      await showNews(news)
    }
    checkedKinds.delete(kind)
  }
  // a submission from a page that the user has left changes the balance that this page shows
  void runningSubmissions.get(kind)?.then(arrived => arrived && onArrived?.(false))
  onPageShow(checkNotes)
  useEvent('network-ready', checkNotes)
  useTimers().every(CHECK_INTERVAL_MS, () => isVisible.value && void checkNotes())

  /** Bookings and orders are only paid later. */
  const movesMoney = kind === 'payout' || kind === 'transfer'
  /** Whether money could move twice if this was sent while the outcome of the earlier one is unknown. */
  const mayMoveTwice = (note: SentNote, { amount }: Submission) => movesMoney || (note.made !== undefined && note.amount === amount)

  /** Asks whether to send something although an earlier submission may be, or is, the same. */
  const confirmAnother = (earlier: Submission, text: 'unsure' | 'justArrived', { amount, currency }: Submission) =>
    showNoteDialog({ at: getServerTime(), ...earlier }, text, {
      confirmText: amount === earlier.amount ? t('sending.another') : t('sending.other', { amount: formatMoney(amount, currency) }),
      cancelText: t('sending.leave'),
    })

  async function sendTracked(submission: Submission, send: () => Promise<R>): Promise<Outcome<R, Row>> {
    /** When the last submission was sent that the user wants to repeat although its outcome is unknown. */
    let lastAcceptedTime = 0
    for (;;) {
      const { rows, news, error } = await loadRowsAndNews().then(
        state => ({ ...state, error: undefined }),
        // without the current rows, a new one could not be recognised after a lost response: so nothing is sent, and the error says that
        (error: Error) => ({ rows: [], news: undefined, error: mayHaveArrived(error) ? new NotSentError(getErrorMessage(error), { cause: error }) : error }),
      )
      // if another user has signed in meanwhile, the request would be sent in their name
      if (!isPageOfCurrentUser(page)) throw createUserChangedError()
      if (news && repeatable && !news.note.made && news.note.of === submission.of) {
        forget(news.note)
        if (news.row) return { kind: 'found', row: news.row }
        continue
      }
      if (news) {
        await showNews(news)
        return { kind: 'earlier' }
      }
      const unclearNote = getNotes().findLast(note => mayMoveTwice(note, submission) && note.at > lastAcceptedTime)
      if (unclearNote) {
        if (!(await confirmAnother(unclearNote, 'unsure', submission))) return { kind: 'earlier' }
        lastAcceptedTime = unclearNote.at
        // the outcome may have become certain while the question was open
        continue
      }
      if (error) throw error
      return sendWithRows(submission, send, rows)
    }
  }

  async function sendWithRows(submission: Submission, send: () => Promise<R>, rows: Row[]): Promise<Outcome<R, Row>> {
    const details = { kind, ...submission, before: rows.map(getKey) }
    try {
      const outcome = await sendWithNote(details, async note => {
        const result = await sendOnce(
          async () => ({ kind: 'answered' as const, answer: await send() }),
          async () => {
            const row = await findProof(note, await fetchRows())
            return row && { kind: 'found' as const, row }
          },
        )
        forget(note)
        return result
      })
      claimRow(submission, outcome.kind === 'found' ? getKey(outcome.row) : getCreatedKey?.(outcome.answer))
      return outcome
    } catch (error) {
      throw mayHaveArrived(error) ? new Error(t('sending.noAnswer'), { cause: error }) : error
    }
  }

  /**
   * Sends a submission, unless the user has to learn of an earlier one first (see `Outcome`). Throws if the server refuses it, or if the outcome is
   * unknown.
   */
  async function send(entered: Omit<Submission, 'input'>, sendRequest: () => Promise<R>): Promise<Outcome<R, Row>> {
    const submission = { ...entered, input: hash(getInput?.()) }
    const previousSubmission = runningSubmissions.get(kind)
    const sending = (async (): Promise<Outcome<R, Row>> => {
      // the user has tapped here before the other one, sent from a page that they have left, had arrived
      const arrivedMeanwhile = await previousSubmission
      if (movesMoney && arrivedMeanwhile && !(await confirmAnother(arrivedMeanwhile, 'justArrived', submission))) {
        onArrived?.(isInputUnchanged(arrivedMeanwhile))
        return { kind: 'earlier' }
      }
      return sendTracked(submission, sendRequest)
    })()
    const running = sending.then(
      outcome => (outcome.kind === 'earlier' ? previousSubmission : submission),
      () => previousSubmission,
    )
    runningSubmissions.set(kind, running)
    void running.then(() => runningSubmissions.get(kind) === running && runningSubmissions.delete(kind))
    return sending
  }
  return { send }
}
