import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { sendMessage } from '@/api/message'
import { useAppStore } from '@/store/app'
import { addMessage, addMessages, getSessionMessages, updateMessages, type Chat } from './chatMessages'
import { deliver, endOf, unkeptMessages } from './delivery'
import { withReadMarks, type ChatMessage } from './messages'

vi.mock('@/api/message', () => ({ sendMessage: vi.fn() }))

let chat: Chat
let people = 0
beforeEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  chat = { uid: '1', sessionId: '0', userId: String(++people) }
})

const NOW = 1_800_000_000_000
const message = (id: number | string, given: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  self: false,
  content: `No. ${id}`,
  time: NOW + Number(id) * 1000,
  status: 'READ',
  ...given,
})
const answered = (of: Chat, rows: ChatMessage[], isStart = false) => addMessages(of, { rows, isStart })
const upTo = (end: number, count = 20) => Array.from({ length: count }, (_, index) => message(end - count + 1 + index))
const ids = (messages: readonly ChatMessage[]) => messages.map(({ id }) => id)
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

test('a message that comes again is there once, and keeps what it had', async () => {
  const id = 12345678901
  await answered(chat, [message(id, { time: NOW, translated: 'Salam', avatar: 'a.jpg' })])
  await answered(chat, [message(id, { time: NOW, status: 'UNREAD', translated: '' })])
  expect(await getSessionMessages(chat)).toMatchObject([{ id, status: 'UNREAD', translated: 'Salam', avatar: 'a.jpg' }])
})

test('each person has their own messages, and so has each user of the phone', async () => {
  await answered(chat, [message(1)])
  await answered({ ...chat, userId: 'other' }, [message(2)])
  await answered({ ...chat, uid: '2' }, [message(3)])
  expect(ids(await getSessionMessages(chat))).toEqual([1])
})

test('pages follow one another without a message lost or twice, and stop at what the phone does not have', async () => {
  await answered(chat, upTo(20))
  await answered(chat, upTo(60))
  const newest = await getSessionMessages(chat)
  expect(ids(newest)).toEqual(range(41, 60))
  expect(await getSessionMessages(chat, newest[0])).toEqual([])
  // the server fills the gap with what came before 41, and what was there is joined to it
  await answered(chat, [...upTo(40), newest[0]!])
  const older = await getSessionMessages(chat, newest[0])
  expect(ids(older)).toEqual(range(21, 40))
  await answered(chat, [...upTo(20), older[0]!])
  expect(ids(await getSessionMessages(chat, older[0]))).toEqual(range(1, 20))
})

test('of more than a thousand the oldest go', async () => {
  await answered(chat, upTo(1000, 1000))
  await answered(chat, upTo(1003, 5))
  let [oldest] = await getSessionMessages(chat)
  for (let page; (page = await getSessionMessages(chat, oldest)).length; ) oldest = page[0]
  expect(oldest!.id).toBe(4)
})

const written = (id: string, given: Partial<ChatMessage> = {}) => message(id, { self: true, content: 'Yes', time: NOW, status: 'SENDING', local: 'unnamed', ...given })

test.each<[string, Partial<ChatMessage>, Partial<ChatMessage>, boolean]>([
  ['the same text, a moment later', {}, { time: NOW + 30_000 }, true],
  ['on a phone whose clock is a day off', { after: NOW - 86_401_000 }, { time: NOW - 86_400_000 }, true],
  ['the same text of last week', { after: NOW - 1000 }, { time: NOW - 604_800_000 }, false],
  ['another text', {}, { content: 'No' }, false],
  ['the same text from the other', {}, { self: false }, false],
])('the server’s copy takes the place of a message that seemed to have failed: %s', async (_, local, copy, isSame) => {
  await addMessage(chat, written('here', { status: 'FAILED', ...local }))
  await answered(chat, [message(7, { self: true, content: 'Yes', time: NOW, ...copy })])
  expect(new Set(ids(await getSessionMessages(chat)))).toEqual(new Set(isSame ? [7] : ['here', 7]))
})

test('a message that was sent is not mistaken for the same words that failed after it', async () => {
  await answered(chat, [message(7, { self: true, content: 'Yes', time: NOW })])
  await addMessage(chat, written('here', { status: 'FAILED', time: NOW + 1500 }))
  await answered(chat, [message(7, { self: true, content: 'Yes', time: NOW })])
  expect(ids(await getSessionMessages(chat))).toEqual([7, 'here'])
})

test('whoever has read a message has read those before it; what did not go out is not read', () => {
  const mine = (id: number, status: ChatMessage['status']) => message(id, { self: true, status })
  const marked = withReadMarks([mine(1, 'UNREAD'), mine(2, 'FAILED'), message(3, { status: 'UNREAD' }), mine(4, 'READ'), mine(5, 'UNREAD')])
  expect(marked.map(({ status }) => status)).toEqual(['READ', 'FAILED', 'UNREAD', 'READ', 'UNREAD'])
})

test('a message is kept from its first moment, and under the server’s id once it has one', async () => {
  let answer = (_: object) => {}
  vi.mocked(sendMessage).mockReturnValueOnce(new Promise(resolve => (answer = resolve)) as never)
  const sent = deliver(chat, written('here'), '')
  expect(await getSessionMessages(chat)).toMatchObject([{ id: 'here', status: 'SENDING' }])
  expect(endOf(written('here'))).toBe(sent)
  answer({ data: { id: 8 } })
  expect(await sent).toMatchObject({ id: 8, status: 'SENT' })
  expect(sendMessage).toHaveBeenLastCalledWith({ receiverId: chat.userId, content: 'Yes', source: 'TRAVEL_PRODUCT', type: 'text' })
  expect(await getSessionMessages(chat)).toMatchObject([{ id: 8, status: 'SENT' }])

  vi.mocked(sendMessage).mockRejectedValueOnce('Busy')
  await deliver(chat, written('late'), 'TRADE')
  // the server had it, and said so before the call was given up
  await answered(chat, [8, 9].map(id => message(id, { self: true, content: 'Yes', time: NOW + id })))
  await updateMessages(chat, ['late'], { status: 'FAILED' })
  expect(ids(await getSessionMessages(chat))).toEqual([8, 9])
})

test('messages go out one after the other, and none in the name of another user', async () => {
  setActivePinia(createPinia())
  useAppStore().SETUID(1)
  const words = () => vi.mocked(sendMessage).mock.calls.map(([{ content }]) => content)
  vi.mocked(sendMessage).mockClear()
  let answer = (_: object) => {}
  vi.mocked(sendMessage).mockReturnValueOnce(new Promise(resolve => (answer = resolve)) as never).mockImplementationOnce(() => new Promise(resolve => (answer = resolve)) as never)
  const [, second, third] = ['one', 'two', 'three'].map(id => deliver(chat, written(id, { content: id }), ''))
  expect(words()).toEqual(['one'])
  answer({ data: { id: 1 } })
  await vi.waitFor(() => expect(words()).toEqual(['one', 'two']))
  useAppStore().SETUID(2)
  answer({ data: { id: 2 } })
  expect(await second).toMatchObject({ status: 'SENT' })
  expect(await third).toMatchObject({ status: 'FAILED' })
  expect(words()).toEqual(['one', 'two'])
})

test('on a full phone what was not sent stays for as long as the app runs', async () => {
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  vi.mocked(sendMessage).mockRejectedValueOnce('No network').mockResolvedValueOnce({ code: 200, data: {} })
  const failed = await deliver(chat, written('here'), '')
  await vi.waitFor(() => expect(unkeptMessages(chat)).toEqual([failed]))
  await deliver(chat, failed, '')
  expect(unkeptMessages(chat)).toEqual([])
})
