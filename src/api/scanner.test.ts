import { afterEach, expect, test, vi } from 'vitest'
import { backend } from '@/utils/server/backend'
import { analyzePackage, identifyRestaurant, translateMenuPhoto } from './foodScanner'
import { deleteProduct, getScanList, uploadPackage } from './scanner'
import { verdictFromNumber, verdictFromBoolean, verdictSchema } from './verdict'

const photo = new File(['photo'], 'package.jpg')
const { signal } = new AbortController()
const mockUploadResponse = (response: object) =>
  vi.spyOn(backend, 'uploadLocalized').mockResolvedValue(response as never)
afterEach(() => void vi.restoreAllMocks())

test('only known values are read as a halal or haram verdict', () => {
  expect(['HALAL', 'DOUBT', 'HARAM'].map(verdictSchema)).toEqual(['halal', 'doubt', 'haram'])
  for (const value of ['UNKNOWN', 'halal', 'MASHBOOH', 'NON_HALAL', 'toString', '', null, undefined, 1, true])
    expect(verdictSchema(value)).toBe('unknown')
  expect([true, false, 'true', 1, null, undefined].map(verdictFromBoolean)).toEqual([
    'halal',
    'haram',
    'doubt',
    'doubt',
    'doubt',
    'doubt',
  ])
  expect([1, 0, 2, '1', undefined].map(verdictFromNumber)).toEqual(['halal', 'haram', 'unknown', 'unknown', 'unknown'])
})

test.each<[object, string | undefined]>([
  [{ data: { taskId: 'a', id: 'b' }, taskId: 'c' }, 'a'],
  [{ data: { id: 7 }, taskId: 'c' }, '7'],
  [{ data: { scanId: 'e', result: { taskId: 'd' } }, taskId: 'c' }, 'c'],
  [{ data: { scanId: 'e', result: { taskId: 'd' } }, scanId: 'f' }, 'd'],
  [{ data: { scanId: 'e' }, scanId: 'f' }, 'e'],
  [{ data: null, scanId: 'f' }, 'f'],
  [{ data: 'accepted' }, undefined],
])('the task id in the upload response %j is %s', async (response, taskId) => {
  mockUploadResponse({ code: 0, ...response })
  const upload = uploadPackage(photo, 'temp_1', {})
  if (taskId) expect(await upload).toBe(taskId)
  else await expect(upload).rejects.toThrow('No task ID received')
})

test('the scan history skips rows without a task id and normalizes statuses', async () => {
  const get = vi.spyOn(backend, 'get').mockImplementation(async (_path, _query, options) => {
    const rows = [
      null,
      { productId: 'p' },
      { taskId: 1, status: 'SUCCEED', certList: 'HALAL' },
      { taskId: 't', status: 'NEW', certList: [null, 'HACCP'], productId: 'p' },
    ]
    return { code: 200, data: options!.schema!(rows) } as never
  })
  const { data } = await getScanList()
  expect(get.mock.calls[0]![1]).toEqual({ keyword: '', status: '', page: 1, size: 10 })
  expect(data.receivedCount).toBe(4)
  expect(data.list).toMatchObject([
    { taskId: '1', productId: '1', status: 'COMPLETED', certList: ['HALAL'] },
    { taskId: 't', productId: 'p', status: 'PENDING', certList: ['HACCP'] },
  ])
})

test('deleting a scan fails unless the server confirms it', async () => {
  const post = vi.spyOn(backend, 'post').mockResolvedValueOnce({ code: 200, data: true })
  await deleteProduct('a')
  post.mockResolvedValueOnce({ code: 200, data: false, msg: 'In review' })
  await expect(deleteProduct('a')).rejects.toThrow('In review')
  post.mockResolvedValueOnce({ code: 200, data: 'true' })
  await expect(deleteProduct('a')).rejects.toThrow('Delete failed')
})

test('an unreadable response to a photo is an error, not an empty result', async () => {
  const defaultMessage = 'Loading failed, please try again later.'
  for (const [response, message] of [
    [{ code: 200, data: {} }, defaultMessage],
    [{ code: 200, msg: 'No sign in view', data: null }, 'No sign in view'],
    [{ code: 200, data: { ingredient: 'soon' } }, defaultMessage],
    [{ code: 0, msg: 'Too dark', data: { ingredient: '{"menuItems":[]}' } }, 'Too dark'],
  ] as const) {
    mockUploadResponse(response)
    await expect(identifyRestaurant(photo, signal)).rejects.toThrow(message)
    await expect(translateMenuPhoto(photo, signal)).rejects.toThrow(message)
  }
  mockUploadResponse({ code: 200, data: { original: { productName: 'いちごグミ' } } })
  await expect(analyzePackage(photo, signal)).rejects.toThrow(defaultMessage)

  mockUploadResponse({ code: 200, data: { ingredient: '{"menuItems":[{"dishName":"Soup","isHalal":"true"},null]}' } })
  expect(await translateMenuPhoto(photo, signal)).toEqual([{ dishName: 'Soup', isHalal: 'doubt' }])
})
