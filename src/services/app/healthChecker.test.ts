import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { HOME } from '@/config/pages'
import { hasNetworkPermission } from '@/platform/network'
import { openDialogs } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { openPage, closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { HealthChecker } from './healthChecker'

vi.mock('@/platform/network', () => ({ hasNetworkPermission: vi.fn() }))

const events: string[] = []
const scope = effectScope()
scope.run(() => {
  useEvent('network-ready', () => events.push('ready'))
  useEvent('network-lost', ({ type }) => events.push(type))
})

/** Times of the requests, in seconds after the start. */
let requestTimes: number[]
const mockStatuses = (...statuses: number[]) => {
  const start = Date.now()
  vi.stubGlobal('fetch', async () => {
    requestTimes.push((Date.now() - start) / 1000)
    return new Response('{}', { status: statuses.length > 1 ? statuses.shift() : statuses[0] })
  })
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockImplementation(() => {})
  vi.mocked(hasNetworkPermission).mockResolvedValue(true)
  requestTimes = []
  events.length = 0
  openDialogs.length = 0
  closeAllAndOpen(HOME)
})
afterEach(() => void vi.useRealTimers())

test('a successful first check does not reload Home, and its result is reused for a while', async () => {
  mockStatuses(200)
  const home = getTopPage()
  const checker = new HealthChecker()
  expect(await checker.check()).toBe(true)
  await vi.advanceTimersByTimeAsync(5000)
  expect(checker.state.networkReady).toBe(true)
  expect(getTopPage()).toBe(home)
  expect(events).toEqual([])

  expect(await checker.check()).toBe(true)
  expect(requestTimes).toEqual([0])
  vi.setSystemTime(Date.now() - 365 * 86_400_000)
  await checker.check()
  expect(requestTimes).toHaveLength(2)
})

test('failed checks are retried three times in total, with increasing delays', async () => {
  mockStatuses(500)
  const checker = new HealthChecker()
  const outcome = checker.check()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await outcome).toBe(false)
  expect(requestTimes).toEqual([0, 2, 6, 14])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await checker.check()).toBe(false)
  expect(requestTimes).toHaveLength(5)
})

test('an event is emitted when the backend becomes reachable, and when it becomes unreachable', async () => {
  mockStatuses(503, 200, 404)
  const checker = new HealthChecker()
  const outcome = checker.check()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await outcome).toBe(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await checker.check()).toBe(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(events).toEqual(['ready', 'ENDPOINT_NOT_FOUND'])
  expect(requestTimes).toHaveLength(3)
})

test.each([
  ['Home is reloaded', false],
  ['a page on top of Home stays open', true],
])('after a delayed network permission, %s', async (_, hasOpenedPage) => {
  mockStatuses(200)
  vi.mocked(hasNetworkPermission).mockResolvedValueOnce(false)
  const outcome = new HealthChecker().check()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await outcome).toBe(true)
  if (hasOpenedPage) openPage('/pages/paypal/callback/index')
  const top = getTopPage()
  await vi.advanceTimersByTimeAsync(1000)
  expect(getTopPage() === top).toBe(hasOpenedPage)
  expect(events).toEqual(['ready'])
})

test('if the network permission stays denied, a dialog leads to the settings', async () => {
  mockStatuses(200)
  vi.mocked(hasNetworkPermission).mockResolvedValue(false)
  void new HealthChecker().check()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(openDialogs).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(2000)
  expect(openDialogs).toMatchObject([{ kind: 'modal', options: { title: 'Network Access Needed', showCancel: false } }])
  expect(requestTimes).toEqual([])
})

test.each([
  ['server.example/health', 'https://server.example/health'],
  ['HTTP://server.example/health', 'HTTP://server.example/health'],
  ['/api/health', '/api/health'],
])('the URL %s is requested as %s', async (url, expectedUrl) => {
  const fetch = vi.fn(async (_url: string) => new Response('{}'))
  vi.stubGlobal('fetch', fetch)
  expect(await new HealthChecker({ url }).check()).toBe(true)
  expect(fetch.mock.calls[0]?.[0]).toBe(expectedUrl)
})
