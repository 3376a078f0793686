import { beforeEach, expect, test, vi } from 'vitest'

/** Loads the storage as at the start of the app. */
async function start() {
  vi.resetModules()
  const storage = await import('./storage')
  await storage.loadStorage()
  return storage
}

beforeEach(() => {
  vi.restoreAllMocks()
  vi.useRealTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('the last written values are restored after a restart', async () => {
  const { platformStorage, waitForPendingWrites } = await start()
  for (const value of [1, 'two', { three: [3, null, false] }]) platformStorage.set('a', value)
  platformStorage.set('gone', 1)
  platformStorage.remove('gone')
  await waitForPendingWrites()
  const next = (await start()).platformStorage
  expect([next.get('a'), next.get('gone')]).toEqual([{ three: [3, null, false] }, ''])
})

test('after a lost connection, the latest value is written', async () => {
  const { platformStorage, waitForPendingWrites } = await start()
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementationOnce(() => {
    throw new DOMException('The connection is closing', 'InvalidStateError')
  })
  platformStorage.set('a', 'old')
  platformStorage.set('a', 'new')
  await waitForPendingWrites()
  expect((await start()).platformStorage.get('a')).toBe('new')
})

test('if the storage is full or denied, the app works without it and logs an error', async () => {
  const full = await start()
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  const open = vi.spyOn(indexedDB, 'open')
  full.platformStorage.set('a', 'kept for now')
  await full.waitForPendingWrites()
  expect(full.platformStorage.get('a')).toBe('kept for now')
  expect(console.error).toHaveBeenCalledTimes(1)
  expect(open).not.toHaveBeenCalled()
  put.mockRestore()

  open.mockImplementation(() => {
    throw new DOMException('Denied', 'SecurityError')
  })
  const forbidden = (await start()).platformStorage
  forbidden.set('a', 'b')
  expect(forbidden.get('a')).toBe('b')
  expect(console.error).toHaveBeenCalledTimes(2)
})

/** Delays opening the database until the returned function is called. */
function openLate() {
  let answer = () => {}
  const open = indexedDB.open.bind(indexedDB)
  vi.spyOn(indexedDB, 'open').mockImplementationOnce((...asked) => {
    const late = {} as IDBOpenDBRequest
    answer = () =>
      (open(...asked).onsuccess = ({ target }) => {
        Object.defineProperty(late, 'result', { value: (target as IDBOpenDBRequest).result })
        late.onsuccess?.call(late, new Event('success'))
      })
    return late
  })
  return () => answer()
}

test('the start waits for a slow storage; if it times out, nothing is overwritten', async () => {
  const before = await start()
  before.platformStorage.set('a', 'from before')
  await before.waitForPendingWrites()

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  let answer = openLate()
  let starting = start()
  await vi.advanceTimersByTimeAsync(14_000)
  answer()
  expect((await starting).platformStorage.get('a')).toBe('from before')

  answer = openLate()
  starting = start()
  await vi.advanceTimersByTimeAsync(15_000)
  const { platformStorage, waitForPendingWrites } = await starting
  expect(platformStorage.get('a')).toBe('')
  answer()
  vi.useRealTimers()
  await new Promise(resolve => setTimeout(resolve, 20))
  platformStorage.set('a', 'overwritten')
  await waitForPendingWrites()
  expect((await start()).platformStorage.get('a')).toBe('from before')
})
