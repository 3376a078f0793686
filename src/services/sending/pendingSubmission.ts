import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { isPageOfCurrentUser } from '@/store/app'
import { useEvent } from '@/utils/screen/events'
import { onPageShow, usePage, useTimers } from '@/utils/screen/page'
import { createUserChangedError, getErrorMessage, mayHaveArrived, NotSentError } from '@/utils/server/errors'
import { sendOnce } from '@/utils/server/sendOnce'
import { confirmAnother, showNoteDialog, type Submission } from './noteDialogs'
import { CHECK_INTERVAL_MS, getOpenNotes, removeNote, sendWithNote } from './notes'
import { createNoteSearch, type News, type NoteSearchOptions } from './noteSearch'

export interface PendingSubmissionOptions<Row, R> extends NoteSearchOptions<Row> {
  /**
   * Only for rows with ids: returns the key of the row that a successful submission has created, if the response
   * contains it.
   */
  getCreatedKey?: (response: R) => string | undefined
  /**
   * For submissions that the server merges if they are sent twice (shop orders): a repeated attempt continues with the
   * unfinished row of the first one, without asking the user. `fetchRows` must return only unfinished rows, so a
   * missing row does not prove that nothing has arrived.
   */
  repeatable?: boolean
  /** Opens a row for the user. The submission is passed too, because the row may lack the currency. */
  open?: (row: Row, note: Submission) => void
  /** Returns what the user has entered, without secrets. */
  getInput?: () => unknown
  /**
   * Called after the user has learnt that an earlier submission has arrived. With `isInputUnchanged`, the form still
   * contains what was sent, and must be cleared.
   */
  onArrived?: (isInputUnchanged: boolean) => void
}

type Outcome<R, Row> =
  /** The server responded. */
  | { kind: 'answered'; answer: R }
  /** The response was lost, but this row shows that the request has arrived. */
  | { kind: 'found'; row: Row }
  /** Nothing was sent: the user has learnt of an earlier submission first, perhaps that it has arrived. */
  | { kind: 'earlier'; arrived?: Submission }

/**
 * Submissions that are being sent, by kind. The user learns their outcome from the screen that sends them. They resolve
 * to the last one that arrived, if any.
 */
const runningSubmissions = new Map<SentNote['kind'], Promise<Submission | undefined>>()

/** Kinds whose open notes are being checked, or whose outcome is being shown. */
const checkedKinds = new Set<SentNote['kind']>()

const hash = (input: unknown) =>
  [...JSON.stringify(input ?? null)].reduce((sum, letter) => (Math.imul(sum, 31) + letter.codePointAt(0)!) | 0, 0)

/**
 * Sends payouts, transfers, bookings and orders, and never sends anything again by itself. If a response is lost,
 * checks whenever the screen is shown whether the submission has arrived, and tells the user. Until they have read
 * that, nothing else of this kind is sent.
 */
export function usePendingSubmission<Row, R = unknown>(options: PendingSubmissionOptions<Row, R>) {
  const { kind, getKey, getCreatedKey, repeatable, open, getInput, onArrived } = options
  const { page, isVisible } = usePage()
  const { findRow, loadRowsAndNews, claimRow } = createNoteSearch(options)
  /** Returns the key of a row that has an id, so that no other row can have the same key. */
  const getUniqueKey = getCreatedKey && getKey
  const hashInput = () => hash(getInput?.())
  const clearIfUnchanged = ({ input }: Submission) => onArrived?.(input === hashInput())

  /**
   * Deletes the note of a submission whose outcome the user knows; of a repeatable one, also the notes of its earlier
   * attempts, which led to the same row.
   */
  const forget = ({ at, of }: SentNote) =>
    getOpenNotes(kind)
      .filter(note => note.at === at || (repeatable && of !== undefined && note.of === of))
      .forEach(removeNote)

  async function showNews({ note, row }: News<Row>) {
    const isOpening = await (row
      ? showNoteDialog(
          note,
          'arrived',
          open && { confirmText: t('orderPayStatus.viewOrder'), cancelText: t('common.close') },
        )
      : showNoteDialog(note, repeatable && !note.made ? 'notWaiting' : 'missing'))
    // not earlier: the app may be closed before the user has read it
    forget(note)
    if (!row) return
    if (!note.made) claimRow(note.amount, getUniqueKey?.(row))
    clearIfUnchanged(note)
    if (isOpening) open?.(row, note)
  }

  /** Whether the user is about to submit something on this page. Then `send` shows the news before anything is sent. */
  const isSubmitting = () => runningSubmissions.has(kind) || page.runningRequests.size > 0
  /** Checks the user's submissions whose outcome is unknown, and shows what has become of them. */
  async function checkNotes() {
    if (checkedKinds.has(kind)) return
    checkedKinds.add(kind)
    while (getOpenNotes(kind).length && !isSubmitting()) {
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

  /**
   * Throws if another user has signed in meanwhile: they would be asked, and the request would be sent in their name.
   */
  function requireSameUser() {
    if (!isPageOfCurrentUser(page)) throw createUserChangedError()
  }

  /** Bookings and orders are only paid later. */
  const movesMoney = kind === 'payout' || kind === 'transfer'
  /** Whether money could move twice if this was sent while the outcome of the earlier one is unknown. */
  const mayMoveTwice = (note: SentNote, { amount }: Submission) =>
    movesMoney || (note.made !== undefined && note.amount === amount)

  /** Sends a submission as soon as the user knows the outcome of all earlier ones, or accepts that it is unknown. */
  async function sendAfterNews(submission: Submission, sendRequest: () => Promise<R>): Promise<Outcome<R, Row>> {
    /** When the last submission was sent that the user wants to repeat although its outcome is unknown. */
    let lastAcceptedTime = 0
    for (;;) {
      const loaded = await loadRowsAndNews().catch((error: Error) => ({ error, news: undefined }))
      requireSameUser()
      const { news } = loaded
      if (news && repeatable && !news.note.made && news.note.of === submission.of) {
        forget(news.note)
        if (news.row) return { kind: 'found', row: news.row }
        continue
      }
      if (news) {
        await showNews(news)
        return { kind: 'earlier', arrived: news.row ? news.note : undefined }
      }
      const unclearNote = getOpenNotes(kind).findLast(
        note => mayMoveTwice(note, submission) && note.at > lastAcceptedTime,
      )
      if (unclearNote) {
        if (!(await confirmAnother(unclearNote, 'unsure', submission))) return { kind: 'earlier' }
        lastAcceptedTime = unclearNote.at
        // the outcome may have become certain while the question was open
        continue
      }
      if ('rows' in loaded) return sendWithSearch({ ...submission, before: loaded.rows.map(getKey) }, sendRequest)
      // without the current rows, a new one could not be recognised after a lost response: so nothing is sent, and the
      // error says that
      throw mayHaveArrived(loaded.error)
        ? new NotSentError(getErrorMessage(loaded.error), { cause: loaded.error })
        : loaded.error
    }
  }

  /** Sends a submission. If the response is lost, looks for the row that it has created. */
  async function sendWithSearch(
    details: Omit<SentNote, 'uid' | 'at'>,
    sendRequest: () => Promise<R>,
  ): Promise<Outcome<R, Row>> {
    try {
      const outcome = await sendWithNote(details, async note => {
        const result = await sendOnce(
          async () => ({ kind: 'answered' as const, answer: await sendRequest() }),
          async () => {
            const row = await findRow(note)
            return row && { kind: 'found' as const, row }
          },
        )
        forget(note)
        return result
      })
      claimRow(details.amount, outcome.kind === 'found' ? getUniqueKey?.(outcome.row) : getCreatedKey?.(outcome.answer))
      return outcome
    } catch (error) {
      throw mayHaveArrived(error) ? new Error(t('sending.noAnswer'), { cause: error }) : error
    }
  }

  /**
   * Sends a submission, unless the user has to learn of an earlier one first (see `Outcome`). Throws if the server
   * refuses it, or if the outcome is unknown.
   */
  async function send(
    details: Omit<Submission, 'kind' | 'input'>,
    sendRequest: () => Promise<R>,
  ): Promise<Outcome<R, Row>> {
    const submission = { kind, ...details, input: hashInput() }
    const previousSubmission = runningSubmissions.get(kind)
    const sending = (async (): Promise<Outcome<R, Row>> => {
      // the user has tapped here before they knew of it, because they have left the page that sends the other one
      const arrivedMeanwhile = await previousSubmission
      requireSameUser()
      if (movesMoney && arrivedMeanwhile && !(await confirmAnother(arrivedMeanwhile, 'justArrived', submission))) {
        clearIfUnchanged(arrivedMeanwhile)
        return { kind: 'earlier' }
      }
      return sendAfterNews(submission, sendRequest)
    })()
    const running = sending.then(
      outcome => (outcome.kind === 'earlier' ? (outcome.arrived ?? previousSubmission) : submission),
      () => previousSubmission,
    )
    runningSubmissions.set(kind, running)
    void running.then(() => runningSubmissions.get(kind) === running && runningSubmissions.delete(kind))
    return sending
  }
  return { send }
}
