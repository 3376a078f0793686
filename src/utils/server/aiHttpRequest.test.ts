/*
 * Sends requests through the AI-travel client to a sandbox service and checks the headers, tokens
 * and errors that result. A test scripts replies by path with `sandbox.when`, calls the client and
 * then reads the recorded calls with `asked`. The sandbox, the stored user and the stored token
 * are shared, so they are reset before each test, and tests must not overlap.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Sandbox } from '../../../sandbox/sandbox'
import { t } from '@/locale/translator'
import { Cache, locationCache, storage } from '@/utils/storage/cache'
import { clearAiTravelTokens } from '@/utils/storage/personal'
import { aiHttpRequest, requireSuccess, normalizeUid, responseSchema } from './aiHttpRequest'
import { getErrorMessage, isAborted, mayHaveArrived } from './errors'
import { record, text } from './read'
import { userId } from './session'

const TOKEN = 'auth/tesmira-token'
const sandbox = new Sandbox()
const { tokenManager, endpoints, buildEndpoint } = aiHttpRequest.config
const ask = () => aiHttpRequest.get(endpoints.chatHistory, { page: 0, size: 20, word: '' })
const asked = (path: string) => sandbox.asked(path)

beforeAll(async () => {
  await sandbox.start()
  aiHttpRequest.config.baseUrl = `${sandbox.url}/ai-travel`
})
afterAll(() => sandbox.stop())
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  for (const path of [TOKEN, 'chat-history']) sandbox.calm(path)
  sandbox.calls.length = 0
  sandbox.world.travelTokens.clear()
  clearAiTravelTokens()
  Cache.set('UID', (userId.value = 1))
  Cache.set('USER_INFO', { uid: 1, nickname: 'محمد 小明 😊', phone: '123', nowMoney: 12.5 })
})

test('simultaneous requests share one token request, and send the user’s data in ASCII', async () => {
  // All three start before a token is stored: the first sets `tokenRequest`, and the others await
  // the same promise.
  await Promise.all([ask(), ask(), ask()])
  expect(asked(TOKEN).map(({ body }) => body)).toEqual([{ uid: '1' }])
  const calls = asked('chat-history')
  expect(calls.map(({ query, uid }) => [query, uid])).toEqual(Array(3).fill([{ page: '0', size: '20' }, 1]))
  const info = calls[0]!.headers.get('userInfo')!
  expect(info).toMatch(/^[\x20-\x7e]+$/)
  expect(JSON.parse(info)).toEqual({ uid: '1', nickname: 'محمد 小明 😊', email: '', phone: '123' })
})

test('requests contain the last position until it expires', async () => {
  // Replaces just the date: timers stay real, so requests proceed as usual.
  vi.useFakeTimers({ toFake: ['Date'] })
  locationCache.cacheLocation(41.01, 28.98)
  await ask()
  vi.setSystemTime(Date.now() + 31 * 60_000)
  await ask()
  locationCache.clearCachedLocation()
  await ask()
  vi.useRealTimers()
  expect(asked('chat-history').map(({ headers }) => headers.get('location'))).toEqual(['28.98,41.01', '', ''])
})

test('a refused token is replaced, and the request repeated once', async () => {
  await ask()
  // The client still holds its token, so the second `ask` gets a 401, requests a new token and
  // repeats: 1 + 1 token requests, 1 + 2 history requests.
  sandbox.world.travelTokens.clear()
  await ask()
  expect([asked(TOKEN).length, asked('chat-history').length]).toEqual([2, 3])

  sandbox.when('chat-history', { refuse: 'No', status: 401 })
  expect(getErrorMessage(await ask().catch(error => error))).toBe('No')
  expect([asked(TOKEN).length, asked('chat-history').length]).toEqual([3, 5])

  // The history still answers 401, but now the new token is refused as well: the error comes from
  // `issueToken`, which also clears the stored token.
  sandbox.when(TOKEN, { refuse: '' })
  expect(getErrorMessage(await ask().catch(error => error))).toBe(t('errors.default'))
  expect(tokenManager.get()).toBeNull()
})

test('guests send requests without a token', async () => {
  Cache.clear('UID')
  Cache.clear('USER_INFO')
  await aiHttpRequest.get(buildEndpoint(endpoints.postDetail, { id: 1 }))
  await expect(ask()).rejects.toThrow()
  expect(asked(TOKEN)).toEqual([])
  // The 401 is followed by a repeat even without a user, with no token request in between, hence
  // two calls.
  expect(asked('chat-history').map(({ headers }) => [headers.has('uid'), headers.has('travel-auth')])).toEqual(
    Array(2).fill([false, false]),
  )
})

test('pending tokens and requests are dropped when another user signs in', async () => {
  sandbox.when(TOKEN, { delay: 100, times: 1 })
  const late = ask().catch(error => error)
  await vi.waitFor(() => expect(asked(TOKEN)).toHaveLength(1))
  clearAiTravelTokens()
  Cache.set('UID', (userId.value = 2))
  await ask()
  // Read before awaiting the late request, whose token arrives afterwards and must not replace
  // this one: `issueToken` compares the user id before it saves or clears.
  const own = tokenManager.get()
  expect(isAborted(await late)).toBe(true)
  expect([own, tokenManager.get()]).toEqual([own, own])
  expect(asked('chat-history').map(({ uid }) => uid)).toEqual([2])
})

test('a token expires as declared by the service, or else after a day; tokens of older versions are still read', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1e12 })
  tokenManager.save('a', 1e12 + 5)
  vi.setSystemTime(1e12 + 5)
  expect(tokenManager.get()).toBe('a')
  vi.setSystemTime(1e12 + 6)
  expect([tokenManager.get(), storage.getItem('ai_travel')]).toEqual([null, ''])
  tokenManager.save('b', 0)
  expect(JSON.parse(storage.getItem('ai_travel') as string)).toEqual({
    token: 'b',
    expiresAt: 1e12 + 6 + 86_400_000,
    issuedAt: 1e12 + 6,
  })
  // An empty token in the current entry must not hide the one in the older entry, which is an
  // object instead of JSON text.
  storage.setItem('ai_travel', '{"token":""}')
  storage.setItem('AI_TRAVEL_AUTH', { token: 'old' } as never)
  expect(tokenManager.get()).toBe('old')
  vi.useRealTimers()
})

// The first field present decides, even if it is null: `{ uid: null, id: 7 }` gives an empty text,
// not 7. Text that looks like JSON but cannot be parsed counts as no id.
test.each([
  [' 12345 ', '12345'],
  ['"12345"', '12345'],
  ['{"uid":12345}', '12345'],
  [[12345, 6], '12345'],
  [{ uid: null, id: 7 }, ''],
  [{ data: { value: 7 } }, '7'],
  ['null', ''],
  ['{broken}', ''],
  [Number.NaN, ''],
  [undefined, ''],
])('the stored id %j is read as %j', (kept, uid) => expect(normalizeUid(kept)).toBe(uid))

test('an unsuccessful response throws an error with a message, which tells whether the request may have arrived', async () => {
  const call = () =>
    requireSuccess(
      aiHttpRequest.get(endpoints.postList, {}, { schema: responseSchema(record({ name: text })) }),
      'Not found',
    )
  // The last column is false just for a refusal by the service itself. The gateway bodies have no
  // `success`, so their own words are dropped and the status picks the message: 504 a timeout, 502
  // a network error.
  for (const [event, words, isUnknown] of [
    [{ refuse: 'Closed today' }, 'Closed today', false],
    [{ data: {} }, 'Not found', true],
    [{ body: '{"success":true}' }, 'Not found', true],
    [{ body: '<h1>Bad gateway</h1>' }, t('commons.loadingFailed'), true],
    [{ body: '{"message":"The upstream server is timing out"}', status: 504 }, t('request.timeout'), true],
    [{ body: '<h1>Bad gateway</h1>', status: 502 }, t('commons.networkException'), true],
    [{ drop: true }, t('commons.networkException'), true],
  ] as const) {
    sandbox.when('posts/explore', event)
    const error = await call().catch(error => error)
    expect([getErrorMessage(error), mayHaveArrived(error)]).toEqual([words, isUnknown])
  }
})

test('`buildEndpoint` inserts values without encoding them and keeps unknown placeholders', () => {
  // `$&` has a special meaning in the replacement text of `String.replace`, but must arrive
  // literally here. Just the first `{id}` is filled.
  expect(buildEndpoint('/a/{id}/{other}/{id}', { id: 'x y/$&', none: 1 })).toBe('/a/x y/$&/{other}/{id}')
  expect(buildEndpoint('', { id: 1 })).toBe('')
})
