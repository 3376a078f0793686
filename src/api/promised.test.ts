import { expect, test, vi } from 'vitest'
import { formsOf, routeOf, routes } from '../../sandbox/promised'
import { Raw } from '../../sandbox/protocol'
import { send, upload } from '@/platform/http'
import { Cache } from '@/utils/storage/cache'
import { token } from '@/utils/server/session'
import { anything, everyCall } from '@/test/everyCall'

/** The last request without a documented response, and whether its response was read anyway. */
const asked = { unpromised: '', read: '' }
vi.mock('@/utils/server/serverCall', async actual => {
  const known = await actual<typeof import('@/utils/server/serverCall')>()
  const readWith: typeof known.readWith = (read, answer) => {
    if (read) asked.read ||= asked.unpromised
    return known.readWith(read, answer)
  }
  return { ...known, readWith }
})
vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn(), upload: vi.fn() }))

/** Endpoints that exist only in the sandbox. */
const OURS = new Set(['places/near'])

/** Returns the marked names in a response. */
const names = (reply: unknown) => JSON.stringify(reply)?.match(/◆ [^"\\<]+/g) ?? []

test('every call takes what the server has promised, and loses no row of it', async () => {
  const read = new Set<string>()
  let answers: unknown[]
  let form = 0
  function answer(method: string, url: string): object {
    const [, server, path = ''] = /\/api\/(front|v1)\/([^?]*)/.exec(url)!
    const route = routeOf(method, decodeURIComponent(path))
    const data = route && formsOf(route).at(form)
    // requests before a change only prepare the check for a lost response
    if (method !== 'GET') answers = []
    answers.push(data)
    asked.unpromised = route || OURS.has(path) ? '' : path
    if (route) read.add(route)
    return data instanceof Raw ? (data.body as object) : server === 'v1' ? { success: true, data } : { code: 200, data }
  }
  vi.mocked(send).mockImplementation(async ({ method, url }) => ({ status: 200, body: answer(method, url) }))
  vi.mocked(upload).mockImplementation(async ({ url }) => ({ status: 200, text: JSON.stringify(answer('POST', url)) }))
  token.value = 'a-token'
  Cache.set('UID', 1)

  const faults: Record<string, unknown> = {}
  for (form of [0, -1]) {
    for (const { name: of, call } of everyCall) {
      answers = []
      asked.read = ''
      const [known, failure] = await (async () => [await call(anything)])().catch(failure => [undefined, failure])
      const lost = typeof known === 'object' ? answers.flatMap(names).filter(name => !JSON.stringify(known).includes(name)) : []
      if (answers.length && (failure || lost.length)) faults[of] = failure ?? lost
      if (asked.read) faults[of] = `Nobody has promised what ${asked.read} answers`
    }
  }
  expect(faults).toEqual({})
  expect(routes.filter(route => !read.has(route))).toEqual([])
})
