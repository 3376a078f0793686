import { IDBFactory } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { openRecordStore, createPrefixRange } from './recordStore'

interface Letter {
  box: string
  time: number
  text?: string
}

let letters: ReturnType<typeof newStore>
const newStore = () => openRecordStore<Letter>('messages', { indexes: { time: ['box', 'time'] } })

beforeEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('indexedDB', new IDBFactory())
  letters = newStore()
})

test('records are found by key and by index, in both directions, even after a restart', async () => {
  const row = (box: string, time: number): [IDBValidKey, Letter] => [[box, time], { box, time }]
  expect(await letters.putAll([row('a', 3), row('a', 1), row('a', 2), row('b', 9)])).toBe(true)
  const next = newStore()
  expect(await next.get(['a', 2])).toEqual({ box: 'a', time: 2 })
  expect(await next.get(['a', 4])).toBeUndefined()
  const times = async (selection: object) =>
    (await next.list({ index: 'time', keyRange: createPrefixRange('a'), ...selection })).map(row => row.time)
  expect(await times({})).toEqual([1, 2, 3])
  expect(await times({ descending: true, limit: 2 })).toEqual([3, 2])
  await next.delete(createPrefixRange('a'))
  expect(await next.list()).toEqual([{ box: 'b', time: 9 }])
  await next.clear()
  expect(await next.list()).toEqual([])
})

test('a lost connection is opened again', async () => {
  await letters.put('x', { box: 'a', time: 1 })
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The connection is closing', 'InvalidStateError')
  })
  expect(await letters.put('x', { box: 'a', time: 2 })).toBe(true)
  expect(await letters.get('x')).toEqual({ box: 'a', time: 2 })
})

test('if the storage is full, `putAll` stores nothing and returns false', async () => {
  await letters.put('x', { box: 'a', time: 1 })
  const put = IDBObjectStore.prototype.put
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: IDBObjectStore, value, key) {
    if (value.time === 3) throw new DOMException('Full', 'QuotaExceededError')
    return put.call(this, value, key)
  })
  expect(
    await letters.putAll([
      ['x', { box: 'a', time: 2 }],
      ['y', { box: 'a', time: 3 }],
    ]),
  ).toBe(false)
  expect(await letters.list()).toEqual([{ box: 'a', time: 1 }])
})

test('a storage that does not respond times out, and is opened again on the next call', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const open = vi.spyOn(indexedDB, 'open').mockImplementation(() => ({}) as IDBOpenDBRequest)
  const [read, written] = [letters.get('x'), letters.put('x', { box: 'a', time: 1 })]
  await vi.advanceTimersByTimeAsync(10_000)
  expect([await read, await written]).toEqual([undefined, false])
  open.mockRestore()
  expect(await letters.put('x', { box: 'a', time: 1 })).toBe(true)
})
