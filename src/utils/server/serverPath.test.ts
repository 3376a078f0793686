import { expect, test, vi } from 'vitest'
import { endpoints } from '@/config/aiTravel'
import { send } from '@/platform/http'
import { aiTravel, backend } from './backend'
import { getErrorMessage } from './errors'
import { serverPath } from './serverPath'
import { token } from './session'

vi.mock('@/platform/http', async original => ({
  ...(await original<object>()),
  send: vi.fn(async () => ({ status: 200, body: {}, headers: {} })),
}))

test.each([
  { server: 'the main backend', ask: (id: string) => backend.get(serverPath`address/detail/${id}`) },
  { server: 'the AI-travel service', ask: (id: string) => aiTravel.get(aiTravel.path(endpoints.postDetail, { id })) },
])('ids cannot change the path of requests to $server', async ({ ask }) => {
  token.value = 'token'
  vi.mocked(send).mockClear()
  for (const id of ['', '.', '..'])
    expect(getErrorMessage(await ask(id).catch((error: unknown) => error))).toBe('Something is missing in this link')
  expect(send).not.toHaveBeenCalled()
  await ask('../a?b#c').catch(() => {})
  expect(vi.mocked(send).mock.lastCall![0].url).toMatch(/\/\.\.%2Fa%3Fb%23c$/)
})

// never called: type checking fails if these paths compile
void ((id: string) => [
  // @ts-expect-error: the id is not encoded
  backend.get(`address/detail/${id}`),
  // @ts-expect-error: the same for POST
  backend.post(`address/delete/${id}`, {}, { onLostResponse: 'repeatable' }),
])
