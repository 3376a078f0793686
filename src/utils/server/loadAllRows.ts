import type { Id, Page, Paging } from './read'

const LIMIT = 50

/** Loads all rows of a paged list. Stops at a page without new rows: some servers repeat the last page. */
export async function loadAllRows<T extends { id: Id }>(load: (query: Paging) => Promise<{ data: Page<T> }>): Promise<T[]> {
  const rows = new Map<Id, T>()
  for (let page = 1; ; page++) {
    const { list, receivedCount: receivedCount = list.length, totalPage } = (await load({ page, limit: LIMIT })).data
    const known = rows.size
    for (const row of list) rows.set(row.id, row)
    const isLast = totalPage === undefined ? receivedCount < LIMIT : page >= totalPage
    if (isLast || rows.size === known) return [...rows.values()]
  }
}
