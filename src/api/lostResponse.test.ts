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
import { NoResponseError, UnconfirmedError } from '@/utils/server/errors'
import { sendAndHandleLostResponse } from '@/utils/server/sendOnce'
import { token, userId } from '@/utils/server/session'
import { Cache } from '@/utils/storage/cache'
import { postCartAdd } from './cart'
import { likePost } from './posts'
import { deamonSupplyPublish } from './trade'

/** Simulated time in milliseconds, so that tests do not wait. */
const clock = vi.hoisted(() => ({ now: 0 }))
vi.mock('@/utils/screen/wait', async actual => ({ ...(await actual<object>()), wait: async (ms: number) => void (clock.now += ms) }))
vi.mock('@/utils/server/sendOnce', async actual => {
  const known = await actual<typeof import('@/utils/server/sendOnce')>()
  return { ...known, sendAndHandleLostResponse: vi.fn(known.sendAndHandleLostResponse) }
})

/** Drops the response to the next changing request at this path, and optionally all later requests. */
const network: { losesAt?: RegExp; breaksDown: boolean; isDown: boolean } = { breaksDown: false, isDown: false }
const sendRequest = fetch
async function carry(url: string, options: RequestInit) {
  if (network.isDown) throw new TypeError('Failed to fetch')
  const response = await sendRequest(url, options)
  if (options.method === 'GET' || !network.losesAt?.test(new URL(url).pathname)) return response
  network.losesAt = undefined
  network.isDown = network.breaksDown
  throw new TypeError('Failed to fetch')
}

let sandbox: Sandbox

/** Starts a new server with a working network, long after all earlier requests. */
async function start() {
  Object.assign(network, { losesAt: undefined, breaksDown: false, isDown: false })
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
  vi.stubGlobal('fetch', carry)
})
beforeEach(start)
afterAll(() => sandbox.stop())

const getCallName = (call: unknown) => apiFunctions.find(entry => entry.call === call)!.name

/** Some responses have no envelope. */
const getCode = (answer: unknown) => (answer as Partial<Envelope> | undefined)?.code

/** Runs a call normally, then on a new server with a lost response. Both should have the same result. */
async function loseResponse({ prepare, state }: RepeatedRequest, breaksDown = false) {
  const send = await prepare(sandbox.world)
  const code = getCode(await send())
  const { path } = sandbox.calls.at(-1)!
  const expected = await state?.(sandbox.world)

  await start()
  const repeat = await prepare(sandbox.world)
  if (state) expect(await state(sandbox.world)).not.toEqual(expected)
  const previousCount = sandbox.asked(path).length
  Object.assign(network, { losesAt: new RegExp(`/${path}$`), breaksDown })
  return {
    tap: repeat,
    async expectSuccess() {
      expect(getCode(await repeat())).toBe(code)
      expect(await state?.(sandbox.world)).toEqual(expected)
    },
    countSent: () => sandbox.asked(path).length - previousCount,
  }
}

const rows = (attempts: RepeatedRequest[]) => attempts.map(attempt => [getCallName(attempt.call), attempt] as const)

test.each(rows(requestsWithConfirmation))('%s succeeds though its response is lost', async (_, attempt) => {
  const { expectSuccess, countSent } = await loseResponse(attempt)
  await expectSuccess()
  expect(countSent()).toBe(1)
})

test.each(rows(requestsWithConfirmation))('%s is sent once when the network breaks down with it, and the user taps again', async (_, attempt) => {
  const { tap, expectSuccess, countSent } = await loseResponse(attempt, true)
  await expect(tap()).rejects.toThrow(/may (have arrived|be valid)/)
  network.isDown = false
  await expectSuccess()
  expect(countSent()).toBe(1)
})

const addToCart = (productId: number, unique: number) => postCartAdd({ productId, cartNum: 1, isNew: false, productAttrUnique: unique })
function publishAs(uid: number) {
  token.value = sandbox.world.signIn(uid)
  userId.value = uid
  const terms = { unit: 'kg', expiryDate: '2099-01-31', certTypes: [], patentTypes: [], customization: '', region: '', aggred: true }
  return deamonSupplyPublish({ ...terms, productName: 'Figs', description: 'Soft', quantity: 20, images: [] })
}

test.each([
  ['cart/save', () => addToCart(1, 1005), () => addToCart(2, 2001)],
  ['trade-leads/publish', () => publishAs(SAMPLE_USER_ID), () => publishAs(2)],
])('%s goes out again when it has not arrived, whatever else has meanwhile', async (path, send, sendOther) => {
  sandbox.when(path, { drop: true, times: 1 })
  await expect(send()).rejects.toThrow()
  await sendOther()
  await send()
  expect(sandbox.asked(path)).toHaveLength(3)
})

test('a like that may have arrived can be taken back', async () => {
  Object.assign(network, { losesAt: /like$/, breaksDown: true })
  await expect(likePost(1, true)).rejects.toThrow('may have arrived')
  network.isDown = false
  expect((await likePost(1, false)).data.liked).toBe(false)
})

test.each(rows(repeatableRequests))('%s can be sent again when its response is lost', async (_, attempt) => {
  const { tap, expectSuccess } = await loseResponse(attempt)
  await expect(tap()).rejects.toThrow(NoResponseError)
  await expectSuccess()
})

const { signal } = new AbortController()
test.each([...requestsWithUnknownResult, ...trackedRequests].map(call => [getCallName(call), call] as const))(
  '%s says what it knows when its response is lost',
  async (_, call) => {
    sandbox.when('*', { data: {} })
    // any request except the one for a token
    network.losesAt = /(?<!token)$/
    const error = await call(...([anyArgument, signal] as never[])).catch((error: unknown) => error)
    expect(error).toBeInstanceOf(requestsWithUnknownResult.includes(call) ? UnconfirmedError : NoResponseError)
    expect(vi.mocked(sendAndHandleLostResponse).mock.lastCall![1]).toBe(requestsWithUnknownResult.includes(call) ? 'unknown' : 'tracked')
  },
)

test('every call that changes something stands in one of these tables', async () => {
  const known = new Set<unknown>([
    ...[...requestsWithConfirmation, ...repeatableRequests].map(({ call }) => call),
    ...requestsWithUnknownResult,
    ...trackedRequests,
    ...unusedRequests,
  ])
  const isDeclared = vi.mocked(sendAndHandleLostResponse).mockRejectedValue(new Error('Not sent'))
  const missing = []
  for (const { name, call } of apiFunctions) {
    isDeclared.mockClear()
    sandbox.calls.length = 0
    await (async () => call(anyArgument, anyArgument, anyArgument, {}))().catch(() => {})
    const isUndeclared = sandbox.calls.some(({ method, path }) => method !== 'GET' && !path.endsWith('token'))
    if (isUndeclared || (isDeclared.mock.calls.length && !known.has(call))) missing.push(name)
  }
  expect(missing).toEqual([])
})
