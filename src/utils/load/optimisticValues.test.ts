import { expect, test } from 'vitest'
import { NoResponseError, RefusedError } from '@/utils/server/errors'
import { token } from '@/utils/server/session'
import { useOptimisticValues } from './optimisticValues'

/** A server whose responses are triggered by the test. */
function createServer() {
  const requests: string[] = []
  const pending: { resolve: () => void; reject: (error: unknown) => void }[] = []
  const values = useOptimisticValues<boolean>(
    (id, value) =>
      new Promise<void>((resolve, reject) => {
        requests.push(`${id} ${value ? 'on' : 'off'}`)
        pending.push({ resolve, reject })
      }),
  )
  const settled = () => new Promise(resolve => setTimeout(resolve))
  return {
    requests,
    values,
    accept: () => (pending.shift()!.resolve(), settled()),
    refuse: () => (pending.shift()!.reject(new RefusedError('Not now')), settled()),
    loseResponse: () => (pending.shift()!.reject(new NoResponseError('Network error')), settled()),
  }
}

test('each record has one request at a time, and the last value is sent last', async () => {
  const { requests, values, accept } = createServer()
  const end = values.set(1, true, false)
  void values.set(2, true, false)
  for (const value of [false, true, false]) void values.set(1, value, !value)
  expect([values.get(1, true), values.get('2', false), values.get(3, true)]).toEqual([false, true, true])
  expect(requests).toEqual(['1 on', '2 on'])
  await accept()
  await accept()
  expect(requests).toEqual(['1 on', '2 on', '1 off'])
  await accept()
  await end

  // the last value equals the one being sent, so no further request is needed
  for (const value of [true, false, true]) void values.set(1, value, !value)
  await accept()
  expect(requests.slice(3)).toEqual(['1 on'])
})

test('a refused change restores the confirmed value, unless the user has changed it again', async () => {
  const { requests, values, accept, refuse } = createServer()
  const refused = expect(values.set(1, true, false)).rejects.toThrow('Not now')
  await refuse()
  await refused
  expect(values.get(1, true)).toBe(false)

  const end = values.set(1, true, false)
  void values.set(1, false, true)
  await refuse()
  expect(requests).toEqual(['1 on', '1 on', '1 off'])
  await accept()
  await end
  expect(values.get(1, true)).toBe(false)
})

test('after a lost response, the value of the record counts, which is loaded again', async () => {
  const { values, loseResponse } = createServer()
  const lost = expect(values.set(1, true, false)).rejects.toThrow('may have arrived')
  await loseResponse()
  await lost
  expect([values.get(1, false), values.get(1, true)]).toEqual([false, true])
})

test('the values are cleared when another user signs in', async () => {
  const { requests, values, accept } = createServer()
  const former = values.set(1, true, false)
  void values.set(1, false, true)
  token.value = 'another'
  void values.set(1, true, false)
  await accept()
  await former
  await accept()
  expect(requests).toEqual(['1 on', '1 on'])
  expect(values.get(1, false)).toBe(true)
})
