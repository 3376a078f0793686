import type { Id } from '@/api/restaurant'

/** What a filter offers; some rows open a further column. */
export interface FilterRow {
  id: Id
  name: string
  child?: FilterRow[]
}

/** The columns that stand side by side while the rows of this path are marked. */
export function columnsOf(rows: readonly FilterRow[], path: readonly number[]) {
  const columns = [rows]
  for (const index of path.slice(0, 2)) {
    const next = columns.at(-1)![index]?.child
    if (!next?.length) break
    columns.push(next)
  }
  return columns
}

export interface Filter {
  title: string
  rows: readonly FilterRow[]
  /** The chosen row: one index a column. */
  mark: number[]
}

/** Where a row stands that can be chosen; nowhere when there is none. Ids from a route are texts. */
function pathTo(rows: readonly FilterRow[], wanted: Id): number[] {
  for (const [index, { id, child = [] }] of rows.entries()) {
    const beneath = pathTo(child, wanted)
    if (beneath.length) return [index, ...beneath]
    if (!child.length && String(id) === String(wanted)) return [index]
  }
  return []
}

/** A filter named by its chosen row, or otherwise until that is known. */
export function filterOf(rows: readonly FilterRow[], chosen: Id, otherwise: string): Filter {
  const mark = pathTo(rows, chosen)
  const row = columnsOf(rows, mark)[mark.length - 1]?.[mark.at(-1)!]
  return { title: row?.name ?? otherwise, rows, mark }
}
