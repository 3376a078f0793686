import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sendAndHandleLostResponse } from '@/utils/server/sendOnce'
import { uploadWithCountCheck } from './uploadWithCountCheck'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Creates a record on a simulated server. `losesNetwork` also drops the connection after a lost message. */
function openRecord(name: string, losesNetwork = false) {
  const record = { photos: [] as string[], isOnline: true, asked: 0 }
  const count = async () => {
    record.asked++
    if (!record.isOnline) throw new Error('Network error')
    return record.photos.length
  }
  /** Returns the response's code or the error's message. */
  const upload = (photo: string, lost?: 'request' | 'response') => {
    const send = async () => {
      if (lost !== 'request') record.photos.push(photo)
      if (!lost) return { code: 200, data: undefined as unknown }
      record.isOnline = !losesNetwork
      throw new Error('Network error')
    }
    return uploadWithCountCheck(name, count, onLostResponse => sendAndHandleLostResponse(send, onLostResponse, `${name} ${photo}`)).then(
      ({ code }) => code,
      (error: Error) => error.message,
    )
  }
  return { record, upload }
}

test('photos that are sent together are not taken for one another', async () => {
  const { record, upload } = openRecord('together')
  const outcomes = Promise.all([upload('soup'), upload('tea', 'request'), upload('bread', 'response')])
  await vi.runAllTimersAsync()
  expect([await outcomes, record.photos]).toEqual([
    [200, 'Network error', 200],
    ['soup', 'bread'],
  ])
})

test.each([
  ['response', ['soup', 'tea']],
  ['request', ['tea', 'soup']],
] as const)('a photo whose %s was lost is there once, though another went up before it is tried again', async (lost, photos) => {
  const { record, upload } = openRecord(lost, true)
  const before = upload('soup', lost)
  await vi.runAllTimersAsync()
  record.isOnline = true
  const after = Promise.all([upload('tea'), upload('soup')])
  await vi.runAllTimersAsync()
  expect([await before, await after, record.photos]).toEqual([expect.stringContaining('may have arrived'), [200, 200], photos])
})

test('photos that wait behind one for which there was no connection do not look for it themselves; the next attempt does', async () => {
  const { record, upload } = openRecord('offline')
  const sendAll = async () => {
    const outcomes = Promise.all(['soup', 'tea', 'bread'].map(photo => upload(photo)))
    await vi.runAllTimersAsync()
    return outcomes
  }
  record.isOnline = false
  expect([await sendAll(), record.asked]).toEqual([Array(3).fill('Network error'), 1])
  record.isOnline = true
  expect([await sendAll(), record.photos]).toEqual([
    [200, 200, 200],
    ['soup', 'tea', 'bread'],
  ])
})
