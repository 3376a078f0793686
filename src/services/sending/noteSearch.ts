import type { SentNote } from '@/config/stored/sending'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError } from '@/utils/server/errors'
import { findPreviousResult } from '@/utils/server/sendOnce'
import { getOpenNotes, MAX_PROCESSING_MS, removeNote, updateOpenNotes } from './notes'
import { excludeRows, PAGE_SIZE } from './rows'

/**
 * How to find out whether a submission has arrived although its response was lost: the server's list then contains a
 * new row for it.
 */
export interface NoteSearchOptions<Row> {
  kind: SentNote['kind']
  /**
   * Loads the newest rows of the list, from as many pages. Lists without pages, and those of unfinished rows, ignore
   * the number.
   */
  fetchRows: (pages: number) => Promise<Row[]>
  /**
   * Returns a key of the row that stays the same when its status changes. Rows of some lists have no ids: then several
   * can have the same key.
   */
  getKey: (row: Row) => string
  /** Whether the submission can have created this row. */
  isMatch: (row: Row, note: SentNote) => boolean
  /**
   * Only for orders: returns the order with the number `made` if it is paid. Throws a `RefusedError` if it no longer
   * exists.
   */
  fetchPaidOrder?: (made: string) => Promise<Row | undefined>
}

/** The outcome of an earlier submission, which the user does not know yet. Without a row, it did not arrive. */
export interface News<Row> {
  note: SentNote
  row?: Row
}

/** Finds out what has become of submissions whose outcome is unknown. */
export function createNoteSearch<Row>({ kind, fetchRows, getKey, isMatch, fetchPaidOrder }: NoteSearchOptions<Row>) {
  /**
   * Returns the row that proves a submission, or for a payment the paid order. Returns undefined if there is none yet.
   */
  async function findProof(note: SentNote, rows: Row[]) {
    if (note.made) return fetchPaidOrder!(note.made)
    const newRows = excludeRows(rows, getKey, note.before)
    return newRows.filter(row => isMatch(row, note))[note.others ?? 0]
  }

  /**
   * Loads more pages until they end with a row from before the submission: otherwise its own row may be on the next
   * page.
   */
  async function extendRows(rows: Row[], { before }: SentNote) {
    let pages = 1
    while (rows.length >= pages * PAGE_SIZE && !before.includes(getKey(rows.at(-1)!))) rows = await fetchRows(++pages)
    return rows
  }

  async function findNews(rows: Row[]): Promise<News<Row> | undefined> {
    for (const note of getOpenNotes(kind)) {
      const isOver = getServerTime() >= note.at + MAX_PROCESSING_MS
      try {
        const row = await findProof(note, await extendRows(rows, note))
        if (row || isOver) return { note, row }
      } catch (error) {
        // the order was cancelled or deleted: there is nothing left to pay
        if (!(error instanceof RefusedError)) throw error
        removeNote(note)
      }
    }
    return undefined
  }

  return {
    /** Looks for the row of a submission whose response was just lost. */
    findRow: async (note: SentNote) => findProof(note, await fetchRows(1)),
    /** Loads the newest rows, and returns them with the first submission whose outcome is certain by now. */
    async loadRowsAndNews() {
      let rows: Row[] = []
      const load = async () => {
        rows = await fetchRows(1)
        return findNews(rows)
      }
      const news = getOpenNotes(kind).length ? await findPreviousResult(load) : await load()
      return { rows, news }
    },
    /**
     * One row proves only one submission: excludes that of a submission of this amount from the search for others.
     * `uniqueKey` is the key of its row, if no other row can have the same.
     */
    claimRow(amount: number, uniqueKey: string | undefined) {
      updateOpenNotes(kind, note => {
        if (uniqueKey !== undefined) return { ...note, before: [...note.before, uniqueKey] }
        return note.amount === amount ? { ...note, others: (note.others ?? 0) + 1 } : note
      })
    },
  }
}
