import type { PagedResponse, Paging } from '@/utils/server/read'

export const PAGE_SIZE = 20

/** Loads the first pages of a list that the server groups by month, such as payouts. */
export async function fetchNewestRows<T>(
  load: (query: Paging) => Promise<{ data: PagedResponse<{ list: T[] }> }>,
  pages: number,
): Promise<T[]> {
  const responses = await Promise.all(
    Array.from({ length: pages }, (_, index) => load({ page: index + 1, limit: PAGE_SIZE })),
  )
  return responses.flatMap(({ data }) => data.list.flatMap(({ list }) => list))
}

/**
 * Removes one row for each key. Rows without ids can have the same key: if two have it, and it is given once, the
 * second one stays.
 */
export function excludeRows<T>(rows: T[], getKey: (row: T) => string, keys: string[]) {
  const remainingKeys = [...keys]
  return rows.filter(row => {
    const index = remainingKeys.indexOf(getKey(row))
    if (index >= 0) remainingKeys.splice(index, 1)
    return index < 0
  })
}
