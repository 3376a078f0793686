import { beforeEach, expect, test, vi } from 'vitest'
import type { ConversationRow } from '@/api/message'

vi.mock('@/api/message', () => ({ markMessagesRead: vi.fn(async () => {}) }))

const NOW = Date.now()
const DAY = 86_400_000
let uid = 0

/** Simulates an app start with the stored data. */
async function start(as = uid) {
  vi.resetModules()
  const pinia = await import('pinia')
  pinia.setActivePinia(pinia.createPinia())
  ;(await import('@/store/app')).useAppStore().SETUID(as)
  const sessions = await import('./chatSessions')
  await sessions.loadSessions()
  const merge = (rows: ConversationRow[], holds: 'all' | 'newest' | 'some' = 'all') => sessions.updateSessionsFromApi(rows, holds === 'some' ? undefined : holds)
  const listed = () => sessions.sessionList.value.map(({ nickname }) => nickname).sort()
  return {
    ...sessions,
    ...(await import('./outbox')),
    ...(await import('./support')),
    merge,
    listed,
    chat: (sessionId: string, userId: string) => ({ uid: String(as), sessionId, userId }),
  }
}

beforeEach(() => void uid++)

const row = (id: number, given: Partial<ConversationRow> = {}): ConversationRow => ({ id, userId: 100 + id, nickname: `N${id}`, content: 'Hi', time: NOW - id * 1000, ...given })

test('rows of one conversation count as one, with the newest words and all that is unread', async () => {
  const { merge, sessionList } = await start()
  await merge([row(1, { unread: 2, content: 'old', avatar: 'a.jpg' }), row(1, { unread: 3, content: 'new', time: NOW, nickname: 'Other' })])
  expect(sessionList.value).toMatchObject([{ id: '1', nickname: 'N1', avatar: 'a.jpg', unreadCount: 5, lastMessage: 'new', lastMessageTime: NOW }])
})

test('a row without name or picture takes away neither', async () => {
  const { merge, sessionList } = await start()
  await merge([row(1, { avatar: 'a.jpg' })])
  await merge([row(1, { nickname: '', avatar: undefined })])
  expect(sessionList.value).toMatchObject([{ nickname: 'N1', avatar: 'a.jpg' }])
})

test('what has been read stays read, and the server hears of it where it did not know the chat', async () => {
  const { merge, updateSessionDetail, markReadUpTo, sessionList, chat } = await start()
  // opened from a trader's page, before the list was loaded
  await updateSessionDetail(chat('0', '101'), {})
  await markReadUpTo(chat('0', '101'), row(1).time!)
  await merge([row(1, { unread: 2 }), row(2, { unread: 2 })])
  expect(sessionList.value).toMatchObject([
    { id: '1', unreadCount: 0 },
    { id: '2', unreadCount: 2 },
  ])
  expect(vi.mocked((await import('@/api/message')).markMessagesRead).mock.calls).toEqual([[{ all: true, sessionId: '1' }]])
  await merge([row(1, { unread: 3, time: NOW })])
  expect(sessionList.value).toMatchObject([{ unreadCount: 3 }])
})

test('the first page of all conversations tells which are gone, not which come later', async () => {
  const { merge, listed } = await start()
  const all = Array.from({ length: 5 }, (_, index) => row(index + 1))
  await merge(all)
  await merge([row(6)], 'some')
  await merge([row(1), row(3)], 'newest')
  expect(listed()).toEqual(['N1', 'N3', 'N4', 'N5', 'N6'])
  await merge([row(1), row(2)])
  expect(listed()).toEqual(['N1', 'N2'])
})

test('a chat that was opened without an id is listed under its person, until the server has a conversation with them', async () => {
  const { merge, updateSessionDetail, listed, chat } = await start()
  await updateSessionDetail(chat('0', '7'), { nickname: 'Yusuf' })
  expect(listed()).toEqual([])
  for (const [userId, nickname] of [
    ['7', 'Yusuf'],
    ['8', 'Elif'],
  ] as const)
    await updateSessionDetail(chat('0', userId), { nickname, lastMessage: 'Salam', lastMessageTime: NOW })
  await merge([])
  expect(listed()).toEqual(['Elif', 'Yusuf'])
  await merge([row(1, { userId: 7, nickname: 'Yusuf M.' })])
  expect(listed()).toEqual(['Elif', 'Yusuf M.'])
})

test('a message that did not go out stays the last of its conversation, until the server has a newer one', async () => {
  const { merge, storeOutgoingMessage, sessionList, chat } = await start()
  await merge([row(1), row(2)])
  const { uid } = chat('0', '101')
  const message = { id: 'a', key: 'a', uid, to: '101', self: true, content: 'Are you there?', writtenAt: NOW, time: NOW + 5 }
  storeOutgoingMessage({ ...message, status: 'SENDING' })
  expect(sessionList.value.find(({ id }) => id === '1')).toMatchObject({ lastMessage: 'Are you there?', hasFailed: false })
  await merge([row(2)], 'newest')
  await merge([row(1), row(2)])
  // the app is closed before the response arrives
  const failed = { lastMessage: 'Are you there?', lastMessageTime: NOW + 5, hasFailed: true }
  const next = await start()
  expect(next.sessionList.value.find(({ id }) => id === '1')).toMatchObject(failed)
  await next.merge([row(2)])
  expect(next.sessionList.value.find(({ id }) => id === '1')).toMatchObject(failed)
  await next.merge([row(1, { content: 'Yes', time: NOW + 10 })])
  expect(next.sessionList.value).toMatchObject([{ lastMessage: 'Yes', lastMessageTime: NOW + 10 }])
  expect(next.sessionList.value[0]!.hasFailed).toBeUndefined()
})

test('the support is listed once from the moment that its agent is known, and a name that only the phone knows stays', async () => {
  const { merge, updateSessionDetail, updateLastMessage, storeSupportAgent, listed, chat } = await start()
  await updateSessionDetail(chat('0', '0'), { nickname: 'Support' })
  await updateLastMessage(chat('0', '0'), { id: 1, self: false, content: 'Hi', time: NOW, status: 'READ' })
  await updateSessionDetail(chat('0', '102'), { nickname: 'Trader' })
  expect(listed()).toEqual(['Support'])
  await merge([row(1, { nickname: 'Agent' }), row(2, { nickname: undefined })])
  expect(listed()).toEqual(['Agent', 'Support', 'Trader'])
  storeSupportAgent('101')
  expect(listed()).toEqual(['Agent', 'Trader'])
})

test('the next start finds the conversations, but not those that slept for 30 days, nor more than 200', async () => {
  const { merge } = await start()
  await merge([row(1, { time: NOW - 29 * DAY }), row(2, { time: NOW - 31 * DAY })])
  expect((await start()).listed()).toEqual(['N1'])
  await merge(Array.from({ length: 201 }, (_, index) => row(index + 10)))
  const { listed } = await start()
  expect(listed()).toHaveLength(200)
  expect(listed()).not.toContain('N1')
})

test('another user of the phone finds nothing of the former one', async () => {
  const first = await start()
  await first.merge([row(1)])
  const second = await start(++uid)
  expect(second.listed()).toEqual([])
  await second.merge([row(2)])
  expect((await start(uid - 1)).listed()).toEqual(['N1'])
})
