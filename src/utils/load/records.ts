import type { Page } from '@/utils/server/read'
import { usePagedList, type PagedListOptions } from './pagedList'

/** Rows under a heading, mostly a month. */
export interface RecordGroup<T> {
  heading: string
  /** Beside the heading, such as how many there are. */
  note?: string
  rows: readonly T[]
}

export interface RecordLine<T> {
  key: string
  heading: string
  note?: string
  row: T
}

export type Records<T> = ReturnType<typeof useRecords<T>>

/**
 * A paged list of rows without ids that the server sends in groups, such as bills by month. A group that the next page
 * goes on with stays one, as `RecordList` tells them apart by their headings. Only a page without any group is the last,
 * unless `limit` says how many a full one has.
 */
export const useRecords = <T>(
  load: (page: number, signal: AbortSignal) => Promise<{ data: Page<RecordGroup<T>> }>,
  { limit = 1, ...options }: Omit<PagedListOptions<T>, 'key' | 'hasLeft'> = {},
) => {
  let before = ''
  return usePagedList<RecordLine<T>>(
    async (page, signal) => {
      const { data } = await load(page, signal)
      const lines = data.list.flatMap(({ rows, ...group }) => rows.map(row => ({ ...group, row })))
      const said = JSON.stringify(lines)
      // some servers send their last page for ever
      const isRepeated = page > 1 && said === before
      before = said
      if (isRepeated) return { data: { list: [], receivedCount: 0 } }
      return { data: { list: lines.map((line, index) => ({ ...line, key: `${page}:${index}` })), receivedCount: data.receivedCount ?? data.list.length } }
    },
    { ...options, limit, key: ({ key }) => key },
  )
}

/** Makes the groups of an answer into those of a list of records. */
export const toRecordGroups = <G, T>({ list, receivedCount: receivedCount }: Page<G>, groupOf: (group: G) => RecordGroup<T>): { data: Page<RecordGroup<T>> } => ({
  data: { list: list.map(groupOf), receivedCount: receivedCount },
})

/** For rows that the server sends without groups; a heading stands over all of them. */
export const toSingleGroup = <T>({ list, receivedCount: sent }: Page<T>, heading = ''): { data: Page<RecordGroup<T>> } => ({
  data: { list: [{ heading, rows: list }], receivedCount: sent },
})
