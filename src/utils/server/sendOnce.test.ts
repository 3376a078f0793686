import { afterEach, beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Loads the module anew, as at the start of the app. */
async function start() {
  vi.resetModules()
  return import('./sendOnce')
}
const lost = new Error('Network error')

test('after a lost response the result is polled, until a sign-in is required', async () => {
  const { sendOnce } = await start()
  const { SignInRequiredError } = await import('./errors')
  const send = vi.fn(() => Promise.reject(lost))
  const findResult = vi
    .fn<() => Promise<string | undefined>>()
    .mockRejectedValueOnce(lost)
    .mockResolvedValueOnce(undefined)
    .mockResolvedValueOnce('done')
  const outcome = sendOnce(send, findResult)
  await vi.runAllTimersAsync()
  expect([await outcome, send.mock.calls.length, findResult.mock.calls.length]).toEqual(['done', 1, 3])

  findResult.mockReset().mockRejectedValue(new SignInRequiredError({}))
  await expect(sendOnce(send, findResult)).rejects.toThrow('may have arrived')
  expect(findResult).toHaveBeenCalledTimes(1)
})

test('polling stops when another user signs in', async () => {
  const { sendOnce } = await start()
  const { userId } = await import('./session')
  userId.value = 1
  const findResult = vi.fn(async () => void (userId.value = 2))
  const outcome = sendOnce(() => Promise.reject(lost), findResult).catch(error => error)
  await vi.runAllTimersAsync()
  expect([await outcome, findResult.mock.calls.length]).toEqual([expect.objectContaining({ name: 'AbortError' }), 1])
})

test('when a user repeats a request that a change of user aborted, its earlier result is returned', async () => {
  const { sendAndHandleLostResponse } = await start()
  const { userId } = await import('./session')
  const { createUserChangedError } = await import('./errors')
  const send = vi.fn(() => Promise.reject(createUserChangedError()))
  const publish = () => sendAndHandleLostResponse<string>(send, () => async () => 'found', 'POST publish')
  userId.value = 1
  await expect(publish()).rejects.toThrow('Another user')
  userId.value = 2
  await expect(publish()).rejects.toThrow('Another user')
  userId.value = 1
  expect([await publish(), send.mock.calls.length]).toEqual(['found', 2])
})

test('identical requests share one result while in progress; an aborted one is sent again', async () => {
  const { sendAndHandleLostResponse } = await start()
  const { createUserChangedError } = await import('./errors')
  const settle: Record<'resolve' | 'reject', (value: unknown) => void>[] = []
  const send = vi.fn(() => new Promise<unknown>((resolve, reject) => settle.push({ resolve, reject })))
  const publish = (key = 'dates') => sendAndHandleLostResponse(send, () => async () => undefined, key)
  const both = Promise.all([publish(), publish()])
  await vi.runAllTimersAsync()
  settle[0]!.resolve('published')
  expect([await both, send.mock.calls.length]).toEqual([['published', 'published'], 1])

  const [first, second, other] = [publish(), publish(), publish('figs')]
  const aborted = expect(first).rejects.toThrow()
  await vi.runAllTimersAsync()
  expect(send).toHaveBeenCalledTimes(3)
  settle[1]!.reject(createUserChangedError())
  settle[2]!.resolve('figs')
  await aborted
  await vi.runAllTimersAsync()
  settle[3]!.resolve('dates')
  expect(await Promise.all([second, other])).toEqual(['dates', 'figs'])
})

test('shortly after the app starts, `findPreviousResult` polls until it finds a result', async () => {
  const { findPreviousResult } = await start()
  const findResult = vi
    .fn<() => Promise<string | undefined>>()
    .mockResolvedValueOnce(undefined)
    .mockResolvedValueOnce('arrived')
    .mockResolvedValue(undefined)
  const outcome = findPreviousResult(findResult)
  await vi.runAllTimersAsync()
  expect(await outcome).toBe('arrived')
  await vi.advanceTimersByTimeAsync(10_000)
  // later, a missing result is final, even if the phone's clock has been set back by a day
  vi.setSystemTime(Date.now() - 86_400_000)
  expect([await findPreviousResult(findResult), findResult.mock.calls.length]).toEqual([undefined, 3])
})

test('a repeated request first searches for the result of the previous attempt, even after being offline', async () => {
  const { sendAndHandleLostResponse } = await start()
  const { NotSentError, RefusedError } = await import('./errors')
  const rows: string[] = []
  let isOnline = true
  const search = vi.fn(async () => {
    const before = rows.length
    return async () => {
      if (!isOnline) throw new NotSentError('No network')
      return rows.length > before && 'found'
    }
  })
  const send = vi.fn(async () => {
    rows.push('comment')
    isOnline = false
    throw lost
  })
  const attempt = async () => {
    const outcome = sendAndHandleLostResponse(send, search, 'POST comments').catch((error: Error) => error.message)
    await vi.runAllTimersAsync()
    return outcome
  }
  expect(await attempt()).toMatch('may have arrived')
  expect(await attempt()).toMatch('may have arrived')
  isOnline = true
  expect([await attempt(), rows.length, search.mock.calls.length]).toEqual(['found', 1, 1])

  // the next request is a new comment
  send.mockRejectedValue(new RefusedError('Too long'))
  expect([await attempt(), search.mock.calls.length]).toEqual(['Too long', 2])
})

test('a refused second attempt does not end the search for the first, which arrives late', async () => {
  const { sendAndHandleLostResponse } = await start()
  const { RefusedError } = await import('./errors')
  const rows: string[] = []
  const send = vi
    .fn()
    .mockRejectedValueOnce(lost)
    .mockRejectedValueOnce(new RefusedError('Busy'))
    .mockResolvedValue('sent twice')
  const attempt = async () => {
    const outcome = sendAndHandleLostResponse<string>(send, () => async () => rows[0], 'POST publish').catch(
      (error: Error) => error.message,
    )
    await vi.runAllTimersAsync()
    return outcome
  }
  expect([await attempt(), await attempt()]).toEqual([expect.stringContaining('may have arrived'), 'Busy'])
  rows.push('published')
  expect(await attempt()).toBe('published')
})

test.each([
  ['unknown', 'please check before', 2],
  ['repeatable', 'Network error', 2],
  [() => async () => undefined, 'please check before', 2],
] as const)('after a lost response, a request declared as %s fails with "%s"', async (declared, words, sent) => {
  const { sendAndHandleLostResponse } = await start()
  const send = vi.fn(() => Promise.reject(lost))
  for (const _ of [1, 2]) {
    const outcome = expect(sendAndHandleLostResponse<string>(send, declared, 'POST a')).rejects.toThrow(words)
    await vi.runAllTimersAsync()
    await outcome
  }
  expect(send).toHaveBeenCalledTimes(sent)
})
