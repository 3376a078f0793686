import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { shownToast } from '@/utils/screen/dialogs'
import { usePagedList, type PagedListOptions } from './pagedList'

type Rows = string[]

/** A list whose pages the test answers. */
function listOf(options: PagedListOptions<string> = {}) {
  const asked: { page: number; signal: AbortSignal; answer: (rows: Rows) => Promise<void>; fail: () => Promise<void> }[] = []
  const settle = () => new Promise<void>(resolve => setTimeout(resolve))
  const list = effectScope().run(() =>
    usePagedList<string>(
      (page, signal) =>
        new Promise((resolve, reject) => {
          asked.push({
            page,
            signal,
            answer: rows => (resolve({ code: 200, data: rows }), settle()),
            fail: () => (reject('No network'), settle()),
          })
        }),
      { limit: 2, key: row => row, ...options },
    ),
  )!
  return { list, asked, pages: () => asked.map(({ page }) => page) }
}

test('the newest question wins, even when its answer comes first', async () => {
  const { list, asked } = listOf()
  void list.restart()
  expect(asked[0]!.signal.aborted).toBe(true)
  await asked[1]!.answer(['new'])
  await asked[0]!.answer(['old', 'older'])
  expect(list.items).toEqual(['new'])
  expect(list.state).toMatchObject({ loading: false, ended: true })
})

test('pages follow one another without double rows; one that failed is asked for again', async () => {
  const { list, asked, pages } = listOf()
  await asked[0]!.answer(['a', 'b'])
  void list.more()
  void list.more()
  await asked[1]!.fail()
  expect(list.state).toMatchObject({ failure: 'No network', loading: false })
  void list.more()
  await asked[2]!.answer(['b', 'c'])
  void list.more()
  await asked[3]!.answer([])
  void list.more()
  expect(list.items).toEqual(['a', 'b', 'c'])
  expect(pages()).toEqual([1, 2, 2, 3])
})

test('a refresh that fails says so, keeps the rows, and changes nothing for the next page', async () => {
  const { list, asked, pages } = listOf()
  await asked[0]!.answer(['a', 'b'])
  void list.refresh()
  await asked[1]!.fail()
  expect(shownToast.value?.text).toBe('No network')
  expect([list.items, list.state.failure]).toEqual([['a', 'b'], ''])
  void list.more()
  expect(pages()).toEqual([1, 1, 2])

  const empty = listOf()
  await empty.asked[0]!.fail()
  expect(empty.list.state.failure).toBe('No network')
  vi.restoreAllMocks()
})

test('a renewed list keeps what follows its first page, and skips nothing that moved up', async () => {
  const { list, asked, pages } = listOf()
  await asked[0]!.answer(['a', 'b'])
  void list.more()
  await asked[1]!.answer(['c', 'd'])
  // b is gone since
  void list.renew()
  await asked[2]!.answer(['a', 'c'])
  expect(list.items).toEqual(['a', 'c', 'd'])
  void list.more()
  await asked[3]!.answer(['d', 'e'])
  expect([list.items, pages()]).toEqual([['a', 'c', 'd', 'e'], [1, 2, 1, 2]])
})
