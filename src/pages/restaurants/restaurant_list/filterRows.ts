import type { Category, Id } from '@/api/restaurant'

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

/** Where a category stands; the first row when there is none. Ids from a route are texts. */
export function pathTo(tree: readonly Category[], cateId: Id | undefined) {
  const first = cateId ? tree.findIndex(({ child }) => child?.some(({ id }) => String(id) === String(cateId))) : -1
  return first < 0 ? [0] : [first, tree[first]!.child!.findIndex(({ id }) => String(id) === String(cateId))]
}
