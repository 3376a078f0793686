import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { useRecords } from './records'

const settle = () => new Promise<void>(resolve => setTimeout(resolve))

test.each([
  ['an empty page', []],
  ['a repeated page', ['May: tea', 'April: rice']],
])('a group continues on the next page, equal rows are kept, and %s ends the list', async (_, end) => {
  const pages = [['May: tea tea'], ['May: tea', 'April: rice'], end]
  const list = effectScope().run(() =>
    useRecords<string>(async page => ({
      data: {
        list: pages[page - 1]!.map(month => {
          const [heading = '', rows = ''] = month.split(': ')
          return { heading, rows: rows.split(' ') }
        }),
      },
    })),
  )!
  await settle()
  for (let page = 0; page < 4; page++) await list.more()
  expect(list.items.map(({ heading, row }) => `${heading} ${row}`)).toEqual([
    'May tea',
    'May tea',
    'May tea',
    'April rice',
  ])
  expect(new Set(list.items.map(list.getKey)).size).toBe(4)
  expect(list.state).toMatchObject({ ended: true, next: 4 })
})

test('after a reload, the page of the visible rows is loaded again, and no other', async () => {
  const pages: number[] = []
  const list = effectScope().run(() =>
    useRecords<string>(async page => {
      pages.push(page)
      return { data: { list: [{ heading: 'May', rows: ['tea', 'rice', `${page}`] }] } }
    }),
  )!
  await settle()
  for (let page = 2; page < 6; page++) await list.more()
  await list.refetchInBackground()
  while (list.refetchStalePage(list.items.slice(-2))) await settle()
  expect(pages).toEqual([1, 2, 3, 4, 5, 1, 5])
})
