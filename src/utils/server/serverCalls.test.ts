import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Sandbox, type SimulatedEvent } from '../../../sandbox/sandbox'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { FakeXMLHttpRequest } from '@/test/uploadCall'
import { storage } from '@/utils/storage/cache'
import { getErrorMessage, isRefused, mayHaveArrived, isAborted } from './errors'
import { httpRequest } from './httpRequest'
import { closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { record, text } from './read'
import { sendToBackend } from './client'
import { request, requestFile } from './request'
import { markAsBackground } from './serverCall'
import { token, userId } from './session'
import { uploadFile } from './upload'

vi.mock('@/utils/form/compressImage', () => ({
  compressForSlowNetwork: async (file: File) => new File(['a'], `smaller-${file.name}`, { type: file.type }),
}))

const UNKNOWN = t('request.unknownError')
const NETWORK = t('commons.networkException')
const LOGIN = '/pages/users/login/index'

const sandbox = new Sandbox()
beforeAll(async () => {
  await sandbox.start()
  Object.assign(config, { HTTP_REQUEST_URL: sandbox.url })
  vi.stubGlobal('XMLHttpRequest', FakeXMLHttpRequest)
})
afterAll(() => sandbox.stop())
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  closeAllAndOpen('/pages/index/index')
  token.value = sandbox.world.signIn(1)
  sandbox.calls.length = 0
  sandbox.calm('user')
  sandbox.calm('file/upload/image')
})

test.each<[string, SimulatedEvent, string]>([
  ['a refusal with a message', { refuse: 'Sold out' }, 'Sold out'],
  ['a message without a code', { body: '{"message":"Closed until six"}' }, 'Closed until six'],
  ['an error code without a message', { body: '{"code":500}' }, UNKNOWN],
  ['a message that is not text', { body: '{"code":500,"message":{"deep":1}}' }, UNKNOWN],
  ['the code 0, which only uploads accept', { body: '{"code":0,"data":1}' }, UNKNOWN],
  ['a response that is not JSON', { body: '<h1>Bad gateway</h1>', status: 502 }, NETWORK],
  ['a gateway timeout', { body: '{"message":"Endpoint request timed out"}', status: 504 }, t('request.timeout')],
  [
    'a gateway timeout in the backend’s format',
    { body: '{"code":504,"message":"Gateway Time-out"}', status: 504 },
    t('request.timeout'),
  ],
  ['an HTTP 401 without the backend’s code', { body: 'no', status: 401 }, NETWORK],
  ['data of an unexpected type', { data: 7 }, t('commons.loadingFailed')],
  ['a broken connection', { drop: true }, NETWORK],
])('the error message of a request after %s', async (_, event, text) => {
  sandbox.when('user', event)
  const error = await sendToBackend('GET', 'user', undefined, { schema: record({}) }).catch(error => error)
  expect(getErrorMessage(error)).toBe(text)
  // only a refusal by the backend itself means that nothing was changed
  expect(isRefused(error)).toBe([UNKNOWN, 'Sold out'].includes(text))
  expect(getTopPage()?.path).not.toBe(LOGIN)
})

test.each([410000, 410001, 410002, 401])(
  'the code %i opens the sign-in screen, unless the caller accepts all codes',
  async code => {
    sandbox.when('user', { refuse: 'Please sign in', code })
    expect(await request.get('user', undefined, { noVerify: true })).toMatchObject({ code })
    expect(getTopPage()?.path).not.toBe(LOGIN)
    await expect(request.get('user')).rejects.toMatchObject({ code, message: 'Please sign in' })
    expect(getTopPage()?.path).toBe(LOGIN)
  },
)

const upload = () => requestFile.uploadFile('file/upload/image', new File([], 'a'))
test.each<[string, boolean, () => Promise<unknown>]>([
  ['a request started by the user', true, () => request.get('user')],
  ['a background request', false, () => request.get('user', undefined, { isBackground: true })],
  ['a background reload of a list', false, () => request.get('user', undefined, { signal: markAsBackground() })],
  ['an upload', false, upload],
  ['a request with `httpRequest`', false, () => httpRequest.get('/api/front/user')],
])('a rejected token signs the user out after %s', async (_, opens, call) => {
  Object.assign(httpRequest, { baseURL: sandbox.url })
  const event = { refuse: 'Please sign in', code: 410000 }
  sandbox.when('user', { ...event, delay: 50 })
  sandbox.when('file/upload/image', { ...event, delay: 50 })
  // the late rejection of an older token is ignored
  const late = call().catch(() => {})
  const newer = (token.value = sandbox.world.signIn(1))
  await late
  expect([token.value, getTopPage()?.path]).toEqual([newer, '/pages/index/index'])
  await call().catch(() => {})
  expect([token.value, getTopPage()?.path === LOGIN]).toEqual(['', opens])
})

test('the sign-in screen opens for the user’s request, also if a background request is rejected first', async () => {
  const event = { refuse: 'Please sign in', code: 410000 }
  sandbox.when('user', event)
  sandbox.when('user/menu', { ...event, delay: 100 })
  await Promise.allSettled([request.get('user', undefined, { isBackground: true }), request.get('user/menu')])
  expect(getTopPage()?.path).toBe(LOGIN)
  sandbox.calm('user/menu')
})

test('success depends on the code in the response, not on the HTTP status', async () => {
  sandbox.when('user', { body: '{"code":"200","data":7}', status: 500 })
  expect((await request.get('user')).data).toBe(7)
})

test('requests contain the query, the body and the current headers', async () => {
  storage.setItem('locale', 'ar')
  await request.get('user', { a: 'x & y', left: undefined }, { params: { b: 1 } })
  await request.put('user', undefined, { params: { reason: 'changed plans' } }).catch(() => {})
  await request.post('user', { email: 'a@b.c' }, {}, 0).catch(() => {})
  expect(sandbox.calls.map(({ method, query, body }) => [method, query, body])).toEqual([
    ['GET', { a: 'x & y', b: '1' }, {}],
    ['PUT', { reason: 'changed plans' }, {}],
    ['POST', {}, { email: 'a@b.c' }],
  ])
  expect(sandbox.calls.map(({ headers }) => headers.get('content-type'))).toEqual([
    'application/json',
    'application/json',
    'application/x-www-form-urlencoded',
  ])
  expect(sandbox.calls[0]!.headers.get('CH-X-Language')).toBe('ar')
  expect(sandbox.calls[0]!.headers.get('Authori-zation')).toBe(token.value)
})

test('errors distinguish requests that were not sent from those without a response', async () => {
  sandbox.when('user', { drop: true })
  sandbox.when('file/upload/image', { drop: true })
  const results = []
  for (const onLine of [true, false]) {
    vi.stubGlobal('navigator', { ...navigator, onLine })
    results.push(await sendToBackend('GET', 'user').catch(mayHaveArrived))
    results.push(await uploadFile('file/upload/image', photo).catch(mayHaveArrived))
  }
  expect(results).toEqual([true, true, false, false])
})

test('for guests, requests that require a sign-in are not sent, and others are sent without a token', async () => {
  token.value = ''
  const results = await Promise.all(
    [request.get('user'), requestFile.uploadFile('file/upload/image', new File([], 'a'))].map(call =>
      call.catch(getErrorMessage),
    ),
  )
  expect(results).toEqual(['Not logged in', 'Not logged in'])
  expect(sandbox.calls).toEqual([])
  expect(getTopPage()?.path).toBe(LOGIN)

  await request.get('public/country/list', undefined, { noAuth: true })
  expect(sandbox.calls[0]!.headers.has('Authori-zation')).toBe(false)
})

test('requests time out after 30 seconds, and late responses are ignored', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  sandbox.when('user', { delay: 31_000 })
  const onSettled = vi.fn()
  const call = request.get('user').then(onSettled, error => onSettled(error.message))
  while (!sandbox.calls.length) await new Promise(setImmediate)
  vi.advanceTimersByTime(29_999)
  await new Promise(setImmediate)
  expect(onSettled).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  await call
  vi.advanceTimersByTime(10_000)
  vi.useRealTimers()
  await new Promise(resolve => setTimeout(resolve, 50))
  expect(onSettled.mock.calls).toEqual([['Connection timeout, please try again']])
})

const SIZE = 5_000_000
const photo = new File([new Uint8Array(SIZE)], 'photo.jpg', { type: 'image/jpeg' })

test.each<[string, SimulatedEvent, string]>([
  ['a refusal with `msg` and `message`', { body: '{"code":500,"msg":"Too blurry","message":"other"}' }, 'Too blurry'],
  ['a refusal with only a `message`', { refuse: 'Too dark' }, 'Too dark'],
  ['the code "0" as a string', { body: '{"code":"0"}' }, UNKNOWN],
  ['the HTTP status 413', { body: '', status: 413 }, `${t('request.httpError')} 413`],
  ['an incomplete response', { body: '{"code":200,"da' }, t('request.parseError')],
  ['a connection that is lost during the upload', { truncateResponse: true }, NETWORK],
  ['a connection that is lost before the response', { drop: true }, NETWORK],
])('the error message of an upload after %s', async (_, event, text) => {
  sandbox.when('file/upload/image', event)
  await expect(requestFile.uploadFile('file/upload/image', photo)).rejects.toBe(text)
  expect(getTopPage()?.path).not.toBe(LOGIN)
})

const MODULE = { module: 'PRODUCT' }

test('files are uploaded one at a time, and each timeout starts with the upload', async () => {
  sandbox.when('file/upload/image', { delay: 100 })
  const waiting = new AbortController()
  const small = () => new File(['a'], 'a.jpg', { type: 'image/jpeg' })
  const [first, second, third] = [
    requestFile.uploadFile('file/upload/image', small(), MODULE),
    requestFile.uploadFile('file/upload/image', small(), MODULE, { signal: waiting.signal }),
    requestFile.uploadFile('file/upload/image', small(), MODULE),
  ]
  waiting.abort()
  await expect(second).rejects.toMatchObject({ name: 'AbortError' })
  await first
  expect(sandbox.calls).toHaveLength(1)
  await third
  expect(sandbox.calls).toHaveLength(2)

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  sandbox.when('file/upload/image', { delay: 120_000, times: 1 })
  const [large, next] = [small(), small()]
  const ends = [large, next].map(file => requestFile.uploadFile('file/upload/image', file, MODULE).catch(String))
  while (sandbox.calls.length < 3) await new Promise(setImmediate)
  vi.advanceTimersByTime(60_000)
  expect(await ends[0]).toBe(t('request.timeout'))
  vi.useRealTimers()
  expect(await ends[1]).toMatchObject({ code: 200 })
  // each further attempt sends the same smaller copy, not a copy of that copy
  sandbox.calls.length = 0
  for (const file of [large, large, next]) await requestFile.uploadFile('file/upload/image', file, MODULE)
  expect(sandbox.calls.map(({ files }) => files.file!.name)).toEqual(['smaller-a.jpg', 'smaller-a.jpg', 'a.jpg'])
})

test('all requests and uploads are aborted when another user signs in', async () => {
  userId.value = 1
  const photo = new File(['photo'], 'a.jpg')
  sandbox.when('upload/slow', { delay: 5000, data: null })
  sandbox.when('user', { delay: 5000 })
  const ends = Promise.allSettled([
    request.get('user'),
    httpRequest.get('/api/front/user'),
    ...[1, 2].map(() => request.uploadFile('upload/slow', photo)),
  ])
  await vi.waitFor(() => expect(sandbox.asked('upload/slow')).toHaveLength(1))
  userId.value = 2
  for (const end of await ends) expect(isAborted((end as PromiseRejectedResult).reason)).toBe(true)
  expect(sandbox.asked('upload/slow')).toHaveLength(1)
  userId.value = undefined
})

test('uploads contain the file, its fields and, if required, the token', async () => {
  const { data } = await requestFile.uploadFile(
    'file/upload/image',
    photo,
    { module: 'PRODUCT', pid: 8, empty: undefined },
    { schema: record({ url: text }) },
  )
  expect((await (await fetch(sandbox.url + data.url)).blob()).size).toBe(SIZE)
  sandbox.when('file/upload/image', { body: '{"code":0}' })
  await request.uploadFile('file/upload/image', photo, {}, { noAuth: true })
  const [first, second] = sandbox.calls
  expect([first!.body, Object.keys(first!.files), first!.headers.get('Authori-zation')]).toEqual([
    { module: 'PRODUCT', pid: '8' },
    ['file'],
    token.value,
  ])
  expect([Object.keys(second!.files), second!.headers.has('Authori-zation')]).toEqual([['files'], false])

  const givenUp = new AbortController()
  const upload = requestFile.uploadFile('file/upload/image', photo, {}, { signal: givenUp.signal })
  givenUp.abort()
  await expect(upload).rejects.toMatchObject({ name: 'AbortError' })
})

test('`httpRequest` accepts all responses with HTTP status 200 and reports other statuses', async () => {
  Object.assign(httpRequest, { baseURL: sandbox.url })
  sandbox.when('user', { refuse: 'no', times: 1 })
  sandbox.when('user', { body: '{"message":"Bad gateway"}', status: 502, times: 1 })
  sandbox.when('user', { body: '', status: 404, times: 1 })
  sandbox.when('user', { drop: true, times: 1 })
  const get = () =>
    httpRequest.get('/api/front/user', { page: 1, limit: 10 }, { noAuth: true }).catch(({ message }) => message)
  expect([await get(), await get(), await get(), await get()]).toMatchObject([
    { message: 'no' },
    'HTTP 502: Bad gateway',
    'HTTP 404: Request failed',
    NETWORK,
  ])
  expect(sandbox.calls[0]!.query).toEqual({ page: '1', limit: '10' })
  sandbox.when('halal/v2/analyze', { drop: true })
  await expect(httpRequest.analyzeHalalImage(photo)).rejects.toThrow(
    'The phone cannot convert the picture, please upload it as a file',
  )
})
