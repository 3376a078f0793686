import { expect, test, vi } from 'vitest'
import { getResponseVariants, findRoute, routes } from '../../sandbox/promised'
import { RawResponse } from '../../sandbox/protocol'
import { send, upload } from '@/platform/http'
import { Cache } from '@/utils/storage/cache'
import { token } from '@/utils/server/session'
import { anyArgument, apiFunctions } from '@/test/everyCall'

/** The last request without a documented response, and whether its response was read anyway. */
const lastRequest = { unpromised: '', read: '' }
vi.mock('@/utils/server/serverCall', async actual => {
  const known = await actual<typeof import('@/utils/server/serverCall')>()
  const readWith: typeof known.readWith = (read, answer) => {
    if (read) lastRequest.read ||= lastRequest.unpromised
    return known.readWith(read, answer)
  }
  return { ...known, readWith }
})
vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn(), upload: vi.fn() }))

/** Endpoints that exist only in the sandbox. */
const SANDBOX_ONLY = new Set(['places/near'])

/** Returns the marked names in a response. */
const getMarkedNames = (reply: unknown) => JSON.stringify(reply)?.match(/◆ [^"\\<]+/g) ?? []

test('every call takes what the server has promised, and loses no row of it', async () => {
  const readRoutes = new Set<string>()
  let answers: unknown[]
  let responseIndex = 0
  function answer(method: string, url: string): object {
    const [, server, path = ''] = /\/api\/(front|v1)\/([^?]*)/.exec(url)!
    const route = findRoute(method, decodeURIComponent(path))
    const data = route && getResponseVariants(route).at(responseIndex)
    // requests before a change only prepare the check for a lost response
    if (method !== 'GET') answers = []
    answers.push(data)
    lastRequest.unpromised = route || SANDBOX_ONLY.has(path) ? '' : path
    if (route) readRoutes.add(route)
    return data instanceof RawResponse ? (data.body as object) : server === 'v1' ? { success: true, data } : { code: 200, data }
  }
  vi.mocked(send).mockImplementation(async ({ method, url }) => ({ status: 200, body: answer(method, url) }))
  vi.mocked(upload).mockImplementation(async ({ url }) => ({ status: 200, text: JSON.stringify(answer('POST', url)) }))
  token.value = 'a-token'
  Cache.set('UID', 1)

  const problems: Record<string, unknown> = {}
  for (responseIndex of [0, -1]) {
    for (const { name: callName, call } of apiFunctions) {
      answers = []
      lastRequest.read = ''
      const [result, error] = await (async () => [await call(anyArgument)])().catch(error => [undefined, error])
      const missingNames = typeof result === 'object' ? answers.flatMap(getMarkedNames).filter(name => !JSON.stringify(result).includes(name)) : []
      if (answers.length && (error || missingNames.length)) problems[callName] = error ?? missingNames
      if (lastRequest.read) problems[callName] = `Nobody has promised what ${lastRequest.read} answers`
    }
  }
  expect(problems).toEqual({})
  expect(routes.filter(route => !readRoutes.has(route))).toEqual([])
})
