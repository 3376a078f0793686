import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox'
import { config } from '@/config/app'
import {
  SAMPLE_USER_ID,
  requestsWithConfirmation,
  repeatableRequests,
  trackedRequests,
  requestsWithUnknownResult,
  unusedRequests,
  type RepeatedRequest,
} from '@/test/changingCalls'
import { anyArgument, apiFunctions } from '@/test/everyCall'
import { FakeXMLHttpRequest } from '@/test/uploadCall'
import { aiTravelConfig } from '@/utils/server/aiTravelConfig'
import type { Envelope } from '@/utils/server/backend'
import { NoResponseError, NotSentError, UnconfirmedError } from '@/utils/server/errors'
import { sendAndHandleLostResponse } from '@/utils/server/sendOnce'
import { token, userId } from '@/utils/server/session'
import { Cache } from '@/utils/storage/cache'
import { likePost } from './posts'
import { deamonSupplyPublish } from './trade'
import { generateTripPlanAsync } from './tripPlan'

/** Simulated time in milliseconds, so that tests do not wait. */
const clock = vi.hoisted(() => ({ now: 0 }))
vi.mock('@/utils/screen/wait', async actual => ({
  ...(await actual<object>()),
  wait: async (ms: number) => void (clock.now += ms),
}))
vi.mock('@/utils/server/sendOnce', async actual => {
  const originalModule = await actual<typeof import('@/utils/server/sendOnce')>()
  return { ...originalModule, sendAndHandleLostResponse: vi.fn(originalModule.sendAndHandleLostResponse) }
})

/**
 * Drops the response to the next changing request at `lostResponsePath`. With `goesOffline`, all later requests fail
 * too.
 */
const network: { lostResponsePath?: RegExp; goesOffline: boolean; isOffline: boolean } = {
  goesOffline: false,
  isOffline: false,
}
const originalFetch = fetch
async function fetchUnreliably(url: string, options: RequestInit) {
  if (network.isOffline) throw new TypeError('Failed to fetch')
  const response = await originalFetch(url, options)
  if (options.method === 'GET' || !network.lostResponsePath?.test(new URL(url).pathname)) return response
  network.lostResponsePath = undefined
  network.isOffline = network.goesOffline
  throw new TypeError('Failed to fetch')
}

let sandbox: Sandbox

/** Starts a new server with a working network, long after all earlier requests. */
async function startServer() {
  Object.assign(network, { lostResponsePath: undefined, goesOffline: false, isOffline: false })
  await sandbox?.stop()
  sandbox = await new Sandbox().start()
  Object.assign(config, { HTTP_REQUEST_URL: sandbox.url })
  aiTravelConfig.setBaseUrl(`${sandbox.url}/ai-travel`)
  aiTravelConfig.tokenManager.clear()
  sandbox.world.thinkingTime = 0
  token.value = sandbox.world.signIn(SAMPLE_USER_ID)
  userId.value = SAMPLE_USER_ID
  Cache.set('UID', SAMPLE_USER_ID)
  clock.now += 3_600_000
}

beforeAll(() => {
  vi.setSystemTime('2027-01-02T09:00:00Z')
  vi.spyOn(performance, 'now').mockImplementation(() => clock.now)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.stubGlobal('XMLHttpRequest', FakeXMLHttpRequest)
  vi.stubGlobal('fetch', fetchUnreliably)
})
beforeEach(startServer)
afterAll(() => sandbox.stop())

const getCallName = (call: unknown) => apiFunctions.find(entry => entry.call === call)!.name

/** Some responses have no envelope. */
const getCode = (response: unknown) => (response as Partial<Envelope> | undefined)?.code

/**
 * Sends a request normally, then prepares a new server that loses its response. `expectSuccess` sends it there and
 * expects the same result.
 */
async function prepareLostResponse({ prepare, state }: RepeatedRequest, goesOffline = false) {
  const send = await prepare(sandbox.world)
  const code = getCode(await send())
  const { path } = sandbox.calls.at(-1)!
  const expected = await state?.(sandbox.world)

  await startServer()
  const sendToNewServer = await prepare(sandbox.world)
  if (state) expect(await state(sandbox.world)).not.toEqual(expected)
  const previousCount = sandbox.asked(path).length
  Object.assign(network, { lostResponsePath: new RegExp(`/${path}$`), goesOffline })
  return {
    send: sendToNewServer,
    async expectSuccess() {
      expect(getCode(await sendToNewServer())).toBe(code)
      expect(await state?.(sandbox.world)).toEqual(expected)
    },
    countSent: () => sandbox.asked(path).length - previousCount,
  }
}

const toTestRows = (requests: RepeatedRequest[]) =>
  requests.map(request => [getCallName(request.call), request] as const)

test.each(toTestRows(requestsWithConfirmation))('%s succeeds even if its response is lost', async (_, request) => {
  const { expectSuccess, countSent } = await prepareLostResponse(request)
  await expectSuccess()
  expect(countSent()).toBe(1)
})

test.each(toTestRows(requestsWithConfirmation))(
  'if the phone goes offline during %s, a retry does not send it again',
  async (_, request) => {
    const { send, expectSuccess, countSent } = await prepareLostResponse(request, true)
    await expect(send()).rejects.toThrow(/may (have arrived|be valid)/)
    network.isOffline = false
    await expectSuccess()
    expect(countSent()).toBe(1)
  },
)

function publishAs(uid: number) {
  token.value = sandbox.world.signIn(uid)
  userId.value = uid
  const terms = {
    unit: 'kg',
    expiryDate: '2099-01-31',
    certTypes: [],
    patentTypes: [],
    customization: '',
    region: '',
    aggred: true,
  }
  return deamonSupplyPublish({ ...terms, productName: 'Figs', description: 'Soft', quantity: 20, images: [] })
}

test.each([['trade-leads/publish', () => publishAs(SAMPLE_USER_ID), () => publishAs(2)]])(
  'a retry of %s is sent if the first request has not arrived, even if a similar one has',
  async (path, send, sendOther) => {
    sandbox.when(path, { drop: true, times: 1 })
    await expect(send()).rejects.toThrow()
    await sendOther()
    await send()
    expect(sandbox.asked(path)).toHaveLength(3)
  },
)

test('a like can be removed even if it is unknown whether it has arrived', async () => {
  Object.assign(network, { lostResponsePath: /like$/, goesOffline: true })
  await expect(likePost(1, true)).rejects.toThrow('may have arrived')
  network.isOffline = false
  expect((await likePost(1, false)).data.liked).toBe(false)
})

test('a question is sent to the assistant although its history is down, but not without a connection', async () => {
  const ask = () => generateTripPlanAsync({ prompt: 'Halal food in Xi’an?', groupId: 'chat_9' })
  sandbox.when('chat-history', { body: '<h1>Bad gateway</h1>', status: 502 })
  expect(await ask()).toMatch('task')
  network.isOffline = true
  await expect(ask()).rejects.toThrow(NotSentError)
})

test('a question that may have arrived is not sent again while the history of the assistant is down', async () => {
  const ask = () => generateTripPlanAsync({ prompt: 'Halal food in Xi’an?', groupId: 'chat_9' })
  Object.assign(network, { lostResponsePath: /async$/, goesOffline: true })
  await expect(ask()).rejects.toThrow(UnconfirmedError)
  network.isOffline = false
  sandbox.when('chat-history', { body: '<h1>Bad gateway</h1>', status: 502 })
  await expect(ask()).rejects.toThrow(UnconfirmedError)
})

test.each(toTestRows(repeatableRequests))(
  '%s fails if its response is lost, and can be sent again',
  async (_, request) => {
    const { send, expectSuccess } = await prepareLostResponse(request)
    await expect(send()).rejects.toThrow(NoResponseError)
    await expectSuccess()
  },
)

const { signal } = new AbortController()
test.each([...requestsWithUnknownResult, ...trackedRequests].map(call => [getCallName(call), call] as const))(
  'if its response is lost, %s throws the error for its `onLostResponse` option',
  async (_, call) => {
    sandbox.when('*', { data: {} })
    // any request except the one for a token
    network.lostResponsePath = /(?<!token)$/
    const error = await call(...([anyArgument, signal] as never[])).catch((error: unknown) => error)
    expect(error).toBeInstanceOf(requestsWithUnknownResult.includes(call) ? UnconfirmedError : NoResponseError)
    expect(vi.mocked(sendAndHandleLostResponse).mock.lastCall![1]).toBe(
      requestsWithUnknownResult.includes(call) ? 'unknown' : 'tracked',
    )
  },
)

test('every request that changes data handles a lost response and is listed in `changingCalls.ts`', async () => {
  const listedCalls = new Set<unknown>([
    ...[...requestsWithConfirmation, ...repeatableRequests].map(({ call }) => call),
    ...requestsWithUnknownResult,
    ...trackedRequests,
    ...unusedRequests,
  ])
  const lostResponseHandler = vi.mocked(sendAndHandleLostResponse).mockRejectedValue(new Error('Not sent'))
  const missingCalls = []
  for (const { name, call } of apiFunctions) {
    lostResponseHandler.mockClear()
    sandbox.calls.length = 0
    await (async () => call(anyArgument, anyArgument, anyArgument, {}))().catch(() => {})
    const isSentWithoutHandler = sandbox.calls.some(({ method, path }) => method !== 'GET' && !path.endsWith('token'))
    if (isSentWithoutHandler || (lostResponseHandler.mock.calls.length && !listedCalls.has(call)))
      missingCalls.push(name)
  }
  expect(missingCalls).toEqual([])
})
