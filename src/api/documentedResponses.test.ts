import { expect, test, vi } from 'vitest'
import { getResponseVariants, findRoute, routes } from '../../sandbox/documented'
import { RawResponse } from '../../sandbox/protocol'
import { send, upload } from '@/platform/http'
import { Cache } from '@/utils/storage/cache'
import { token } from '@/utils/server/session'
import { anyArgument, apiFunctions } from '@/test/everyCall'

/**
 * The path of the last request if its response is not documented, and the first such path whose response was read
 * anyway.
 */
const lastRequest = { undocumentedPath: '', readUndocumentedPath: '' }
vi.mock('@/utils/server/serverCall', async actual => {
  const originalModule = await actual<typeof import('@/utils/server/serverCall')>()
  const readWith: typeof originalModule.readWith = (schema, data) => {
    if (schema) lastRequest.readUndocumentedPath ||= lastRequest.undocumentedPath
    return originalModule.readWith(schema, data)
  }
  return { ...originalModule, readWith }
})
vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn(), upload: vi.fn() }))

/** Endpoints that exist only in the sandbox. */
const SANDBOX_ONLY = new Set(['places/near'])

/** Returns the marked names in a response. */
const getMarkedNames = (reply: unknown) => JSON.stringify(reply)?.match(/◆ [^"\\<]+/g) ?? []

test('every API function accepts the documented responses and returns all of their rows', async () => {
  const readRoutes = new Set<string>()
  let responses: unknown[]
  let responseIndex = 0
  function respond(method: string, url: string): object {
    const [, server, path = ''] = /\/api\/(front|v1)\/([^?]*)/.exec(url)!
    const route = findRoute(method, decodeURIComponent(path))
    const data = route && getResponseVariants(route).at(responseIndex)
    // requests before a change only prepare the check for a lost response
    if (method !== 'GET') responses = []
    responses.push(data)
    lastRequest.undocumentedPath = route || SANDBOX_ONLY.has(path) ? '' : path
    if (route) readRoutes.add(route)
    return data instanceof RawResponse
      ? (data.body as object)
      : server === 'v1'
        ? { success: true, data }
        : { code: 200, data }
  }
  vi.mocked(send).mockImplementation(async ({ method, url }) => ({ status: 200, body: respond(method, url) }))
  vi.mocked(upload).mockImplementation(async ({ url }) => ({ status: 200, text: JSON.stringify(respond('POST', url)) }))
  token.value = 'a-token'
  Cache.set('UID', 1)

  const problems: Record<string, unknown> = {}
  for (responseIndex of [0, -1]) {
    for (const { name: callName, call } of apiFunctions) {
      responses = []
      lastRequest.readUndocumentedPath = ''
      const [result, error] = await (async () => [await call(anyArgument)])().catch(error => [undefined, error])
      const missingNames =
        typeof result === 'object'
          ? responses.flatMap(getMarkedNames).filter(name => !JSON.stringify(result).includes(name))
          : []
      if (responses.length && (error || missingNames.length)) problems[callName] = error ?? missingNames
      if (lastRequest.readUndocumentedPath)
        problems[callName] = `The response to ${lastRequest.readUndocumentedPath} has no row in sandbox/documented/`
    }
  }
  expect(problems).toEqual({})
  expect(routes.filter(route => !readRoutes.has(route))).toEqual([])
})
