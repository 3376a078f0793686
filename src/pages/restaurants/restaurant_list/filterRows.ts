import type { Id } from '@/api/restaurant'

/** An option of a filter. Its children are shown in another column. */
export interface FilterRow {
  id: Id
  name: string
  child?: FilterRow[]
}

/** Returns the visible columns for a path of selected rows. */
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
  /** Path of the selected row: one index per column. */
  mark: number[]
}

/** Returns the path to a row without children, or an empty path. Ids from a route are strings. */
function findPath(rows: readonly FilterRow[], wanted: Id): number[] {
  for (const [index, { id, child = [] }] of rows.entries()) {
    const childPath = findPath(child, wanted)
    if (childPath.length) return [index, ...childPath]
    if (!child.length && String(id) === String(wanted)) return [index]
  }
  return []
}

/** Returns a filter titled with its selected row, or with `otherwise` if that row is not loaded. */
export function filterOf(rows: readonly FilterRow[], chosen: Id, otherwise: string): Filter {
  const mark = findPath(rows, chosen)
  const row = columnsOf(rows, mark)[mark.length - 1]?.[mark.at(-1)!]
  return { title: row?.name ?? otherwise, rows, mark }
}
