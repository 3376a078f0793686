import { expect, test, vi } from 'vitest'
import { loadAllRows } from './loadAllRows'

test.each([
  { end: 'a page that is not full', total: 120, calls: 3 },
  { end: 'an empty page after a full one', total: 100, calls: 3 },
  { end: 'a repeated page', total: 50, repeats: true, calls: 2 },
  { end: 'the last page according to the server’s page count', total: 40, size: 20, calls: 2 },
])('loading stops after $end', async ({ total, size = 50, repeats, calls }) => {
  const rows = Array.from({ length: total }, (_, id) => ({ id }))
  const load = vi.fn(async ({ page }: { page: number }) => {
    const start = repeats ? 0 : (page - 1) * size
    return { data: { list: rows.slice(start, start + size), ...(size < 50 && { totalPage: total / size }) } }
  })
  expect(await loadAllRows(load)).toEqual(rows)
  expect(load).toHaveBeenCalledTimes(calls)
})
