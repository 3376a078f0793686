import type { Id, PagedResponse, Paging } from './read'

const PAGE_SIZE = 50

/** Loads all rows of a paged list. Stops at a page without new rows, because some servers repeat the last page. */
export async function loadAllRows<T extends { id: Id }>(
  load: (query: Paging) => Promise<{ data: PagedResponse<T> }>,
): Promise<T[]> {
  const rows = new Map<Id, T>()
  for (let page = 1; ; page++) {
    const { list, receivedCount = list.length, totalPage } = (await load({ page, limit: PAGE_SIZE })).data
    const previousCount = rows.size
    for (const row of list) rows.set(row.id, row)
    const isLast = totalPage === undefined ? receivedCount < PAGE_SIZE : page >= totalPage
    if (isLast || rows.size === previousCount) return [...rows.values()]
  }
}
