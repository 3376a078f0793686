import type { PagedResponse } from '@/utils/server/read'
import { usePagedList, type PagedListOptions } from './pagedList'

/** Rows with a common heading, usually a month. */
export interface RecordGroup<T> {
  heading: string
  /** Shown beside the heading, such as the number of rows. */
  note?: string
  rows: readonly T[]
}

/** One row with the heading of its group, because paged lists have no groups. */
export interface RecordLine<T> {
  key: string
  heading: string
  note?: string
  row: T
}

/** What `useRecords` returns. */
export type Records<T> = ReturnType<typeof useRecords<T>>

/**
 * A paged list of rows without ids, which the server may send in groups, such as bills by month. A group may continue
 * on the next page: `RecordList` merges groups with the same heading. Without `limit`, only an empty page is the last
 * one.
 */
export const useRecords = <T>(
  load: (page: number, signal: AbortSignal) => Promise<{ data: PagedResponse<RecordGroup<T>> }>,
  { limit = 1, ...options }: Pick<PagedListOptions<T>, 'limit' | 'immediate' | 'refetchOnShow'> = {},
) => {
  let previousContent = ''
  return usePagedList<RecordLine<T>>(
    async (page, signal) => {
      const { data } = await load(page, signal)
      const lines = data.list.flatMap(({ rows, ...group }) => rows.map(row => ({ ...group, row })))
      const content = JSON.stringify(lines)
      // some endpoints repeat the last page for every later one
      const isRepeated = page > 1 && content === previousContent
      previousContent = content
      if (isRepeated) return { data: { list: [], receivedCount: 0 } }
      return {
        data: {
          list: lines.map((line, index) => ({ ...line, key: `${page}:${index}` })),
          receivedCount: data.receivedCount ?? data.list.length,
        },
      }
    },
    { ...options, limit, key: ({ key }) => key },
  )
}

/** Converts the groups in a response for `useRecords`. */
export const toRecordGroups = <G, T>(
  { list, receivedCount }: PagedResponse<G>,
  toGroup: (group: G) => RecordGroup<T>,
): { data: PagedResponse<RecordGroup<T>> } => ({
  data: { list: list.map(toGroup), receivedCount },
})

/** Puts rows that the server sends without groups into one group. */
export const toSingleGroup = <T>(
  { list, receivedCount }: PagedResponse<T>,
  heading = '',
): { data: PagedResponse<RecordGroup<T>> } => ({
  data: { list: [{ heading, rows: list }], receivedCount },
})
