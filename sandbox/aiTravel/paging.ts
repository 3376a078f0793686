import type { Call } from '../protocol'

/** Returns one page in the format of this service, which counts pages from 0. */
export function paginateFromZero<T>(rows: readonly T[], { query }: Pick<Call, 'query'>) {
  const page = Math.max(0, Number(query.page) || 0)
  const size = Math.max(1, Number(query.size) || 10)
  return {
    content: rows.slice(page * size, (page + 1) * size),
    number: page,
    size,
    totalElements: rows.length,
    last: (page + 1) * size >= rows.length,
  }
}
