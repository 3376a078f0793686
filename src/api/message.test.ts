import { afterEach, expect, test, vi } from 'vitest'
import { backend } from '@/utils/server/backend'
import { getMessageDetailList, getMessageList, markMessagesRead } from './message'

afterEach(() => void vi.restoreAllMocks())

/** Returns the rows that the app creates from a server response. */
async function readMessages(data: unknown) {
  vi.spyOn(backend, 'get').mockImplementation(
    async (_path, _query, options) => ({ code: 200, data: options!.schema!(data) }) as never,
  )
  return (await getMessageDetailList({ userId: 5 })).data
}

test('message times are read in every format that servers send, except those in the future', async () => {
  const { list, receivedCount } = await readMessages([
    null,
    { content: 'No id' },
    { id: 1, time: 1_700_000_000 },
    { id: 2, time: '1700000000000' },
    { id: 3, time: '2023-11-14T22:13:20Z' },
    { id: 4, time: 'soon', status: 'LOST' },
    { id: 5, time: '9999-01-01', createTime: 1_700_000_000 },
  ])
  expect(receivedCount).toBe(7)
  expect(list).toEqual([
    { id: 1, time: 1_700_000_000_000 },
    { id: 2, time: 1_700_000_000_000 },
    { id: 3, time: 1_700_000_000_000 },
    { id: 4 },
    { id: 5, createTime: 1_700_000_000_000 },
  ])
  await getMessageList('TRADE')
  expect(vi.mocked(backend.get).mock.calls.map(([path, query]) => [path, query])).toEqual([
    ['message/detail/list', { userId: 5, lastMessageId: 0, pageSize: 20, directionStr: 'backward' }],
    ['message/list', { source: 'TRADE', messageId: 0, page: 1, size: 20 }],
  ])
})

test.each([
  [
    { ids: [5, 6], all: true, sessionId: '7' },
    { ids: [5, 6], sessionId: '7' },
  ],
  [
    { all: true, sessionId: '0' },
    { all: true, sessionId: '0' },
  ],
  [{ all: true, sessionId: '' }, { all: true }],
])('markMessagesRead(%j) sends %j', async (messages, body) => {
  const post = vi.spyOn(backend, 'post').mockResolvedValue({ code: 200, data: null })
  await markMessagesRead(messages)
  expect(post.mock.calls[0]!.slice(0, 2)).toEqual(['message/read', body])
  await expect(markMessagesRead({ sessionId: '7' })).rejects.toThrow('消息ID')
  expect(post).toHaveBeenCalledOnce()
})
