import { expect, test, vi } from 'vitest'
import { sendInOrder } from './sendInOrder'
import { userId } from './session'

test('a value is sent when the previous one has ended, also with an error, but not for another user', async () => {
  userId.value = 1
  const requests: { resolve: (response: string) => void; reject: (error: Error) => void }[] = []
  const send = vi.fn((_: string) => new Promise<string>((resolve, reject) => requests.push({ resolve, reject })))
  const rename = sendInOrder(send)

  const names = ['Sara', 'Sarah', 'Zara'].map(name => rename(name))
  const ends = Promise.allSettled(names)
  await vi.waitFor(() => expect(send.mock.lastCall).toEqual(['Sara']))
  requests[0]!.reject(new Error('Busy'))
  await vi.waitFor(() => expect(send.mock.lastCall).toEqual(['Sarah']))
  userId.value = 2
  requests[1]!.resolve('Saved')
  expect(await ends).toMatchObject([
    { reason: { message: 'Busy' } },
    { value: 'Saved' },
    { reason: { name: 'AbortError' } },
  ])
  expect(send).toHaveBeenCalledTimes(2)
})
