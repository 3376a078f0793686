import { beforeEach, expect, test, vi } from 'vitest'
import type { ConversationRow } from '@/api/message'

vi.mock('@/api/message', () => ({ markMessagesRead: vi.fn(async () => {}) }))

const NOW = Date.now()
const DAY = 86_400_000
let uid = 0

/** Simulates an app start with the stored data. */
async function startApp(signedInUid = uid) {
  vi.resetModules()
  const pinia = await import('pinia')
  pinia.setActivePinia(pinia.createPinia())
  ;(await import('@/store/app')).useAppStore().SETUID(signedInUid)
  const sessions = await import('./chatSessions')
  await sessions.loadSessions()
  const merge = (rows: ConversationRow[], coverage: 'all' | 'newest' | 'some' = 'all') =>
    sessions.updateSessionsFromApi(rows, coverage === 'some' ? undefined : coverage)
  const getListedNames = () => sessions.sessionList.value.map(({ nickname }) => nickname).sort()
  return {
    ...sessions,
    ...(await import('./outbox')),
    ...(await import('./support')),
    merge,
    getListedNames,
    createChat: (sessionId: string, userId: string) => ({ uid: String(signedInUid), sessionId, userId }),
  }
}

beforeEach(() => void uid++)

const row = (id: number, fields: Partial<ConversationRow> = {}): ConversationRow => ({
  id,
  userId: 100 + id,
  nickname: `N${id}`,
  content: 'Hi',
  time: NOW - id * 1000,
  ...fields,
})

test('rows of the same conversation are merged, with the newest message and the sum of unread ones', async () => {
  const { merge, sessionList } = await startApp()
  await merge([
    row(1, { unread: 2, content: 'old', avatar: 'a.jpg' }),
    row(1, { unread: 3, content: 'new', time: NOW, nickname: 'Other' }),
  ])
  expect(sessionList.value).toMatchObject([
    { id: '1', nickname: 'N1', avatar: 'a.jpg', unreadCount: 5, lastMessage: 'new', lastMessageTime: NOW },
  ])
})

test('a row without name and picture keeps the stored ones', async () => {
  const { merge, sessionList } = await startApp()
  await merge([row(1, { avatar: 'a.jpg' })])
  await merge([row(1, { nickname: '', avatar: undefined })])
  expect(sessionList.value).toMatchObject([{ nickname: 'N1', avatar: 'a.jpg' }])
})

test('a conversation that was read on this phone stays read, and is marked as read on the server', async () => {
  const { merge, updateSessionDetail, markReadUpTo, sessionList, createChat } = await startApp()
  // opened from a trader's page, before the list was loaded
  await updateSessionDetail(createChat('0', '101'), {})
  await markReadUpTo(createChat('0', '101'), row(1).time!)
  await merge([row(1, { unread: 2 }), row(2, { unread: 2 })])
  expect(sessionList.value).toMatchObject([
    { id: '1', unreadCount: 0 },
    { id: '2', unreadCount: 2 },
  ])
  expect(vi.mocked((await import('@/api/message')).markMessagesRead).mock.calls).toEqual([
    [{ all: true, sessionId: '1' }],
  ])
  await merge([row(1, { unread: 3, time: NOW })])
  expect(sessionList.value).toMatchObject([{ unreadCount: 3 }])
})

test('conversations that are missing in a response are hidden only if it should contain them', async () => {
  const { merge, getListedNames } = await startApp()
  const all = Array.from({ length: 5 }, (_, index) => row(index + 1))
  await merge(all)
  await merge([row(6)], 'some')
  await merge([row(1), row(3)], 'newest')
  expect(getListedNames()).toEqual(['N1', 'N3', 'N4', 'N5', 'N6'])
  await merge([row(1), row(2)])
  expect(getListedNames()).toEqual(['N1', 'N2'])
})

test('a chat without an id is listed until the server returns a conversation with the same person', async () => {
  const { merge, updateSessionDetail, getListedNames, createChat } = await startApp()
  await updateSessionDetail(createChat('0', '7'), { nickname: 'Yusuf' })
  expect(getListedNames()).toEqual([])
  for (const [userId, nickname] of [
    ['7', 'Yusuf'],
    ['8', 'Elif'],
  ] as const)
    await updateSessionDetail(createChat('0', userId), { nickname, lastMessage: 'Salam', lastMessageTime: NOW })
  await merge([])
  expect(getListedNames()).toEqual(['Elif', 'Yusuf'])
  await merge([row(1, { userId: 7, nickname: 'Yusuf M.' })])
  expect(getListedNames()).toEqual(['Elif', 'Yusuf M.'])
})

test('an unsent message is shown as the last one until the server has a newer one', async () => {
  const { merge, storeOutgoingMessage, sessionList, createChat } = await startApp()
  await merge([row(1), row(2)])
  const { uid } = createChat('0', '101')
  const message = {
    id: 'a',
    key: 'a',
    uid,
    to: '101',
    self: true,
    content: 'Are you there?',
    writtenAt: NOW,
    time: NOW + 5,
  }
  storeOutgoingMessage({ ...message, status: 'SENDING' })
  expect(sessionList.value.find(({ id }) => id === '1')).toMatchObject({
    lastMessage: 'Are you there?',
    hasFailed: false,
  })
  await merge([row(2)], 'newest')
  await merge([row(1), row(2)])
  // the app is closed before the response arrives
  const failed = { lastMessage: 'Are you there?', lastMessageTime: NOW + 5, hasFailed: true }
  const restartedApp = await startApp()
  expect(restartedApp.sessionList.value.find(({ id }) => id === '1')).toMatchObject(failed)
  await restartedApp.merge([row(2)])
  expect(restartedApp.sessionList.value.find(({ id }) => id === '1')).toMatchObject(failed)
  await restartedApp.merge([row(1, { content: 'Yes', time: NOW + 10 })])
  expect(restartedApp.sessionList.value).toMatchObject([{ lastMessage: 'Yes', lastMessageTime: NOW + 10 }])
  expect(restartedApp.sessionList.value[0]!.hasFailed).toBeUndefined()
})

test('nothing of a conversation is left after the user has deleted their data', async () => {
  const { merge, getListedNames, updateLastMessage, createChat } = await startApp()
  await merge([row(1)])
  const [{ clearUserData }, { deleteUserInput }] = await Promise.all([
    import('@/utils/storage/personal'),
    import('@/utils/storage/userInput'),
  ])
  clearUserData()
  deleteUserInput(String(uid))
  expect(getListedNames()).toEqual([])
  // a chat that is still open
  await updateLastMessage(createChat('1', '101'), { id: 1, self: true, content: 'Salam', time: NOW, status: 'SENT' })
  expect((await startApp()).getListedNames()).toEqual([])
})

test('the support chat is listed only once when its agent is known, and names from other pages are kept', async () => {
  const { merge, updateSessionDetail, updateLastMessage, storeSupportAgent, getListedNames, createChat } =
    await startApp()
  await updateSessionDetail(createChat('0', '0'), { nickname: 'Support' })
  await updateLastMessage(createChat('0', '0'), { id: 1, self: false, content: 'Hi', time: NOW, status: 'READ' })
  await updateSessionDetail(createChat('0', '102'), { nickname: 'Trader' })
  expect(getListedNames()).toEqual(['Support'])
  await merge([row(1, { nickname: 'Agent' }), row(2, { nickname: undefined })])
  expect(getListedNames()).toEqual(['Agent', 'Support', 'Trader'])
  storeSupportAgent('101')
  expect(getListedNames()).toEqual(['Agent', 'Trader'])
})

test('after a restart, at most 200 conversations from the last 30 days are listed', async () => {
  const { merge } = await startApp()
  await merge([row(1, { time: NOW - 29 * DAY }), row(2, { time: NOW - 31 * DAY })])
  expect((await startApp()).getListedNames()).toEqual(['N1'])
  await merge(Array.from({ length: 201 }, (_, index) => row(index + 10)))
  const { getListedNames } = await startApp()
  expect(getListedNames()).toHaveLength(200)
  expect(getListedNames()).not.toContain('N1')
})

test('a conversation stays listed if a new message arrives before the slow storage returns the old one', async () => {
  await (await startApp()).merge([row(1, { time: NOW - 31 * DAY })])
  vi.doMock('@/utils/screen/wait', async original => ({ ...(await original<object>()), wait: async () => {} }))
  await (await startApp()).merge([row(1)])
  vi.doUnmock('@/utils/screen/wait')
  expect((await startApp()).getListedNames()).toEqual(['N1'])
})

test('each user sees only their own conversations', async () => {
  const first = await startApp()
  await first.merge([row(1)])
  const second = await startApp(++uid)
  expect(second.getListedNames()).toEqual([])
  await second.merge([row(2)])
  expect((await startApp(uid - 1)).getListedNames()).toEqual(['N1'])
})
