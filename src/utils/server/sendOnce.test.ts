import { afterEach, beforeEach, expect, test, vi } from 'vitest'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** As the app starts. */
async function start() {
  vi.resetModules()
  return import('./sendOnce')
}
const lost = new Error('Network error')

test('without an answer the server is asked for a while, but not in the name of nobody', async () => {
  const { sendOnce } = await start()
  const send = vi.fn(() => Promise.reject(lost))
  const heard = vi.fn<() => Promise<string | undefined>>().mockRejectedValueOnce(lost).mockResolvedValueOnce(undefined).mockResolvedValueOnce('done')
  const outcome = sendOnce(send, heard)
  await vi.runAllTimersAsync()
  expect([await outcome, send.mock.calls.length, heard.mock.calls.length]).toEqual(['done', 1, 3])

  heard.mockReset().mockRejectedValue({ code: 410000 })
  await expect(sendOnce(send, heard)).rejects.toBe(lost)
  expect(heard).toHaveBeenCalledTimes(1)
})

test('the next user is not asked what became of it', async () => {
  const { sendOnce } = await start()
  const { Cache } = await import('@/utils/storage/cache')
  Cache.set('UID', 1)
  const heard = vi.fn(async () => void Cache.set('UID', 2))
  const outcome = sendOnce(() => Promise.reject(lost), heard).catch(failure => failure)
  await vi.runAllTimersAsync()
  expect([await outcome, heard.mock.calls.length]).toEqual([expect.objectContaining({ name: 'AbortError' }), 1])
})

test('what was sent before the app was closed may still arrive when it has begun again', async () => {
  const { hearOfEarlier } = await start()
  const heard = vi.fn<() => Promise<string | undefined>>().mockResolvedValueOnce(undefined).mockResolvedValueOnce('arrived').mockResolvedValue(undefined)
  const outcome = hearOfEarlier(heard)
  await vi.runAllTimersAsync()
  expect(await outcome).toBe('arrived')
  await vi.advanceTimersByTimeAsync(10_000)
  // later on, nothing is nothing, though the phone's clock was a day ahead until now
  vi.setSystemTime(Date.now() - 86_400_000)
  expect([await hearOfEarlier(heard), heard.mock.calls.length]).toEqual([undefined, 3])
})
