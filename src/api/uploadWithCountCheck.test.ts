import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sendAndHandleLostResponse } from '@/utils/server/sendOnce'
import { uploadWithCountCheck } from './uploadWithCountCheck'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Creates a record on a simulated server. With `goesOffline`, the connection is lost together with a request or
 * response.
 */
function createRecord(name: string, goesOffline = false) {
  const record = { photos: [] as string[], isOnline: true, photoCountRequests: 0 }
  const count = async () => {
    record.photoCountRequests++
    if (!record.isOnline) throw new Error('Network error')
    return record.photos.length
  }
  /** Returns the response's code or the error's message. */
  const upload = (photo: string, lost?: 'request' | 'response') => {
    const send = async () => {
      if (lost !== 'request') record.photos.push(photo)
      if (!lost) return { code: 200, data: undefined as unknown }
      record.isOnline = !goesOffline
      throw new Error('Network error')
    }
    return uploadWithCountCheck(name, count, onLostResponse =>
      sendAndHandleLostResponse(send, onLostResponse, `${name} ${photo}`),
    ).then(
      ({ code }) => code,
      (error: Error) => error.message,
    )
  }
  return { record, upload }
}

test('photos that are uploaded together are not confused with each other', async () => {
  const { record, upload } = createRecord('together')
  const outcomes = Promise.all([upload('soup'), upload('tea', 'request'), upload('bread', 'response')])
  await vi.runAllTimersAsync()
  expect([await outcomes, record.photos]).toEqual([
    [200, expect.stringContaining('may have arrived'), 200],
    ['soup', 'bread'],
  ])
})

test.each([
  ['response', ['soup', 'tea']],
  ['request', ['tea', 'soup']],
] as const)(
  'a photo whose %s was lost is stored once, even if another is uploaded before the retry',
  async (lost, photos) => {
    const { record, upload } = createRecord(lost, true)
    const firstUpload = upload('soup', lost)
    await vi.runAllTimersAsync()
    record.isOnline = true
    const laterUploads = Promise.all([upload('tea'), upload('soup')])
    await vi.runAllTimersAsync()
    expect([await firstUpload, await laterUploads, record.photos]).toEqual([
      expect.stringContaining('may have arrived'),
      [200, 200],
      photos,
    ])
  },
)

test('without a connection, all queued photos fail after one check, and can be uploaded later', async () => {
  const { record, upload } = createRecord('offline')
  const sendAll = async () => {
    const outcomes = Promise.all(['soup', 'tea', 'bread'].map(photo => upload(photo)))
    await vi.runAllTimersAsync()
    return outcomes
  }
  record.isOnline = false
  expect([await sendAll(), record.photoCountRequests]).toEqual([Array(3).fill('Network error'), 1])
  record.isOnline = true
  expect([await sendAll(), record.photos]).toEqual([
    [200, 200, 200],
    ['soup', 'tea', 'bread'],
  ])
})
