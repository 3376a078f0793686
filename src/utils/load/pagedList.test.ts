import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { shownToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { token } from '@/utils/server/session'
import { usePagedList, type PagedListOptions } from './pagedList'
import { SignInRequiredError } from '@/utils/server/errors'

/** A list of letters, two per page, with responses given by the test. */
function createList(options: Partial<PagedListOptions<Row>> = {}) {
  const requests: {
    page: number
    signal: AbortSignal
    answer: (letters: string, sent?: number, totalPage?: number) => Promise<void>
    fail: (error?: unknown) => Promise<void>
  }[] = []
  const list = effectScope().run(() =>
    usePagedList<Row>(
      (page, signal) =>
        new Promise((resolve, reject) => {
          requests.push({
            page,
            signal,
            answer: (letters, receivedCount, totalPage) => (
              resolve({ data: { list: [...letters].map(id => ({ id })), receivedCount, totalPage } }),
              settle()
            ),
            fail: (error = 'No network') => (reject(error), settle()),
          })
        }),
      { limit: 2, key: ({ id }) => id, ...options },
    ),
  )!
  return {
    list,
    requests,
    pages: () => requests.map(({ page }) => page),
    shown: () => list.items.map(({ id, likes = '' }) => id + likes).join(''),
  }
}

interface Row {
  id: string
  likes?: number
}
const settle = () => new Promise<void>(resolve => setTimeout(resolve))

test('only the latest request counts, even if its response arrives first', async () => {
  const { list, requests, shown } = createList()
  void list.clearAndRefetch()
  expect(requests[0]!.signal.aborted).toBe(true)
  await requests[1]!.answer('n')
  await requests[0]!.answer('ol')
  expect(shown()).toBe('n')
  expect(list.state).toMatchObject({ loading: false, ended: true })
})

test('pages are appended without duplicate rows, and a failed page can be retried', async () => {
  const { list, requests, pages, shown } = createList()
  await requests[0]!.answer('ab')
  void list.more()
  void list.more()
  await requests[1]!.fail()
  expect(list.state).toMatchObject({ errorMessage: 'No network', loading: false })
  void list.more()
  await requests[2]!.answer('bc')
  void list.more()
  await requests[3]!.answer('')
  void list.more()
  expect([shown(), pages()]).toEqual(['abc', [1, 2, 2, 3]])
})

test('a page that requires a sign-in is retried after the sign-in', async () => {
  token.value = 'old'
  const { list, requests, pages, shown } = createList()
  await requests[0]!.answer('ab')
  void list.more()
  token.value = ''
  await requests[1]!.fail(new SignInRequiredError({ msg: 'Please sign in' }))
  await requests[2]!.fail(new SignInRequiredError({ msg: 'Please sign in' }))
  expect(list.state.errorMessage).toBe('Please sign in')
  token.value = 'new'
  await settle()
  await requests[3]!.answer('c')
  expect([shown(), pages(), list.state.errorMessage]).toEqual(['abc', [1, 2, 2, 2], ''])
})

test('a page without new rows is the last one; a page with unusable rows is not', async () => {
  const { list, requests, pages, shown } = createList()
  await requests[0]!.answer('a', 2)
  void list.more()
  await requests[1]!.answer('bc')
  void list.more()
  await requests[2]!.answer('bc')
  expect(list.state.ended).toBe(true)
  void list.more()
  expect([shown(), pages()]).toEqual(['abc', [1, 2, 3]])
})

test('an empty page is the last one, even if the server promises more', async () => {
  const { list, requests } = createList()
  await requests[0]!.answer('', undefined, Infinity)
  expect(list.state.ended).toBe(true)
})

test('a failed reload shows an error, keeps the rows and does not affect the next page', async () => {
  const { list, requests, pages, shown } = createList()
  await requests[0]!.answer('ab')
  void list.refetch()
  await requests[1]!.fail()
  expect(shownToast.value?.text).toBe('No network')
  expect([shown(), list.state.errorMessage]).toEqual(['ab', ''])
  void list.more()
  expect(pages()).toEqual([1, 1, 2])

  const empty = createList()
  await empty.requests[0]!.fail()
  expect(empty.list.state.errorMessage).toBe('No network')
})

test('a list is loaded again after a change that may have failed, because its rows may show the old state', async () => {
  const { requests, pages } = createList()
  await requests[0]!.answer('ab')
  emitEvent('changeEnded', { since: 0, until: Infinity })
  expect(pages()).toEqual([1, 1])
})

/** Returns a seeded random number generator, so that each run is the same. */
function createRandom(seed: number) {
  return (below: number) => Math.floor(((seed = (seed * 1_103_515_245 + 12_345) % 2 ** 31) / 2 ** 31) * below)
}

test.each([
  ['a few rows', 4, 3],
  ['more rows than a page contains', 30, 10],
])(
  'after %s were added and deleted on the server, the visible rows are updated first, and the others when they become visible',
  async (_, most, calls) => {
    for (let seed = 1; seed < 100; seed++) {
      const random = createRandom(seed)
      let rows = Array.from({ length: 40 }, (_, index) => index)
      let requestCount = 0
      const load = async (page: number) => ({
        data: { list: rows.slice((page - 1) * 5, page * 5).map(id => ({ id })), sent: (requestCount++, undefined) },
      })
      const list = effectScope().run(() => usePagedList(load, { limit: 5, key: ({ id }) => id }))!
      await settle()
      const ids = () => list.items.map(({ id }) => id)

      let first = random(36)
      const seen = () => list.items.slice(first, first + 3)
      /**
       * Loads pages as the list component does until none is needed, and keeps the first remaining visible row in
       * place.
       */
      async function rest(next?: () => Promise<void>) {
        const before = seen()
        await next?.()
        const nth = before.findIndex(({ id }) => ids().includes(id))
        if (nth >= 0) first = Math.max(0, ids().indexOf(before[nth]!.id) - nth)
        if (list.refetchStalePage(seen())) await rest(settle)
        else if (!list.state.ended && first + 3 >= list.items.length) await rest(list.more)
      }
      while (list.items.length < first + 3 && !list.state.ended) await list.more()

      for (let count = random(most); count > 0; count--) rows = [100 + count, ...rows]
      for (let count = random(most / 2); count > 0; count--) rows = rows.toSpliced(random(rows.length), 1)
      const onView = seen()
      requestCount = 0
      await rest(list.refetchInBackground)
      expect(rows).toEqual(expect.arrayContaining(seen().map(({ id }) => id)))
      expect(ids()).toEqual(expect.arrayContaining(onView.map(({ id }) => id).filter(id => rows.includes(id))))
      expect(requestCount).toBeLessThanOrEqual(calls)
      for (; first > 0; first--) await rest()
      for (; first < list.items.length; first++) await rest()
      expect(ids()).toEqual(rows)
    }
  },
)

test.each([
  ['deleted', ['bc'], 'bcdefg'],
  ['added', ['xa', 'yx'], 'yxabcdefg'],
])(
  'polling the first page reloads the others only if rows were %s, so that none is missing',
  async (_, polls, rows) => {
    const { list, requests, shown } = createList()
    await requests[0]!.answer('ab')
    void list.more()
    await requests[1]!.answer('cd')
    void list.refetchFirstPage()
    await requests[2]!.answer('ab')
    expect(list.refetchStalePage(list.items)).toBe(false)
    for (const firstPage of polls) {
      void list.refetchFirstPage()
      await requests.at(-1)!.answer(firstPage)
    }
    while (list.refetchStalePage(list.items) || !list.state.ended) {
      void list.more()
      const { page, answer } = requests.at(-1)!
      await answer(rows.slice((page - 1) * 2, page * 2))
    }
    expect(shown()).toBe(rows)
  },
)

test('a background reload does not undo local changes', async () => {
  const { list, requests, shown } = createList()
  await requests[0]!.answer('ab')
  void list.refetchInBackground()
  list.change({ id: 'a' }, { likes: 5 })
  await requests[1]!.answer('ab')
  expect(shown()).toBe('a5b')
  void list.refetchInBackground()
  await requests[2]!.answer('ab')
  expect(shown()).toBe('ab')

  void list.refetchInBackground()
  void list.removeOptimistically({ id: 'a' })
  await requests[3]!.answer('ab')
  expect(shown()).toBe('b')
  await requests[4]!.answer('bc')
  expect(shown()).toBe('bc')
})

test('removed rows shift the next page, and a row whose removal fails returns to its place', async () => {
  const { list, requests, pages, shown } = createList({ limit: 3 })
  await requests[0]!.answer('abc')
  void list.more()
  let agree = () => {}
  let refuse = () => {}
  void list.removeOptimistically({ id: 'a' }, new Promise<void>(resolve => (agree = resolve)))
  const refused = list
    .removeOptimistically({ id: 'c' }, new Promise((_, reject) => (refuse = () => reject('Not now'))))
    .catch(String)
  // requested before the removal, received after it
  await requests[1]!.answer('efg')
  expect([shown(), requests.length]).toEqual(['b', 2])
  agree()
  refuse()
  expect(await refused).toBe('Not now')
  await settle()
  await requests[2]!.answer('bcd')
  expect([shown(), pages()]).toEqual(['bcd', [1, 2, 1]])
  void list.more()
  await settle()
  expect(pages().at(-1)).toBe(2)
})
