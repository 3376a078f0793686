import { expect, test } from 'vitest'
import { token } from '@/utils/server/session'
import { useOptimisticValues } from './optimisticValues'

/** A server whose responses are triggered by the test. */
function slowServer() {
  const heard: string[] = []
  const waiting: { resolve: () => void; reject: (failure: unknown) => void }[] = []
  const wishes = useOptimisticValues<boolean>(
    (id, wish) =>
      new Promise<void>((resolve, reject) => {
        heard.push(`${id} ${wish ? 'on' : 'off'}`)
        waiting.push({ resolve, reject })
      }),
  )
  const settled = () => new Promise(resolve => setTimeout(resolve))
  return {
    heard,
    wishes,
    accept: () => (waiting.shift()!.resolve(), settled()),
    refuse: () => (waiting.shift()!.reject('Not now'), settled()),
  }
}

test('quick taps send one call at a time for each record, the last wish last', async () => {
  const { heard, wishes, accept } = slowServer()
  const end = wishes.set(1, true, false)
  void wishes.set(2, true, false)
  for (const wish of [false, true, false]) void wishes.set(1, wish, !wish)
  expect([wishes.get(1, true), wishes.get('2', false), wishes.get(3, true)]).toEqual([false, true, true])
  expect(heard).toEqual(['1 on', '2 on'])
  await accept()
  await accept()
  expect(heard).toEqual(['1 on', '2 on', '1 off'])
  await accept()
  await end

  // the last value equals the one being sent, so no further request is needed
  for (const wish of [true, false, true]) void wishes.set(1, wish, !wish)
  await accept()
  expect(heard.slice(3)).toEqual(['1 on'])
})

test('a refusal brings back what the server has, unless the user has wished otherwise since', async () => {
  const { heard, wishes, accept, refuse } = slowServer()
  const refused = expect(wishes.set(1, true, false)).rejects.toBe('Not now')
  await refuse()
  await refused
  expect(wishes.get(1, true)).toBe(false)

  const end = wishes.set(1, true, false)
  void wishes.set(1, false, true)
  await refuse()
  expect(heard).toEqual(['1 on', '1 on', '1 off'])
  await accept()
  await end
  expect(wishes.get(1, true)).toBe(false)
})

test('another user starts with nothing, and hears nothing of the former one’s wishes', async () => {
  const { heard, wishes, accept } = slowServer()
  const former = wishes.set(1, true, false)
  void wishes.set(1, false, true)
  token.value = 'another'
  void wishes.set(1, true, false)
  await accept()
  await former
  await accept()
  expect(heard).toEqual(['1 on', '1 on'])
  expect(wishes.get(1, false)).toBe(true)
})
