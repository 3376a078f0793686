import { beforeEach, expect, test, vi } from 'vitest'
import { addMessage, addMessages, getSessionMessages, mergeIntoSupportChat } from './chatMessages'
import { mergeMessagePage, markEarlierAsRead, type ChatMessage, type Written } from './messages'

let chat: { uid: string; userId: string }
let people = 0
beforeEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  chat = { uid: '1', userId: String(++people) }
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
const addServerMessages = (of: typeof chat, rows: ChatMessage[], isStart = false) => addMessages(of, { rows, isStart })
const createMessagesUpTo = (end: number, count = 20) => Array.from({ length: count }, (_, index) => message(end - count + 1 + index))
const ids = (messages: readonly ChatMessage[]) => messages.map(({ id }) => id)
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

test.each<[string, Partial<ChatMessage>, string | undefined]>([
  ['keeps what it had', { language: 'en' }, 'Salam'],
  ['is translated no more', { language: 'en', translated: '' }, ''],
  ['is not yet translated for who reads another language now', { language: 'ar' }, undefined],
])('a message that comes again is there once, and %s', async (_, now, translated) => {
  const id = 12345678901
  await addServerMessages(chat, [message(id, { time: NOW, translated: 'Salam', language: 'en', avatar: 'a.jpg' })])
  await addServerMessages(chat, [message(id, { time: NOW, status: 'UNREAD', ...now })])
  expect(await getSessionMessages(chat)).toMatchObject([{ id, status: 'UNREAD', translated, avatar: 'a.jpg' }])
})

test('each person has their own messages, and so has each user of the phone', async () => {
  await addServerMessages(chat, [message(1)])
  await addServerMessages({ ...chat, userId: 'other' }, [message(2)])
  await addServerMessages({ ...chat, uid: '2' }, [message(3)])
  expect(ids(await getSessionMessages(chat))).toEqual([1])
})

test('pages follow one another without a message lost or twice, and stop at what the phone does not have', async () => {
  await addServerMessages(chat, createMessagesUpTo(20))
  await addServerMessages(chat, createMessagesUpTo(60))
  const newest = await getSessionMessages(chat)
  expect(ids(newest)).toEqual(range(41, 60))
  expect(await getSessionMessages(chat, newest[0])).toEqual([])
  // the server returns the messages before 41, which close the gap
  await addServerMessages(chat, [...createMessagesUpTo(40), newest[0]!])
  const older = await getSessionMessages(chat, newest[0])
  expect(ids(older)).toEqual(range(21, 40))
  await addServerMessages(chat, [...createMessagesUpTo(20), older[0]!])
  expect(ids(await getSessionMessages(chat, older[0]))).toEqual(range(1, 20))
})

test('of more than a thousand the oldest go', async () => {
  await addServerMessages(chat, createMessagesUpTo(1000, 1000))
  await addServerMessages(chat, createMessagesUpTo(1003, 5))
  let [oldest] = await getSessionMessages(chat)
  for (let page; (page = await getSessionMessages(chat, oldest)).length;) oldest = page[0]
  expect(oldest!.id).toBe(4)
})

const written = (given: Partial<Written> = {}): Written => ({
  ...message('here', { self: true, content: 'Yes', time: NOW, status: 'FAILED' }),
  key: 'here',
  uid: '1',
  to: '7',
  writtenAt: NOW,
  ...given,
})
/** Whether the server's row is matched with the message written here. */
const isMatched = (mine: Written, row: Partial<ChatMessage>, known?: ChatMessage) =>
  mergeMessagePage({ rows: [message(7, { self: true, content: 'Yes', time: NOW, ...row })], isStart: true }, () => known, [mine])[0]!.key === 'here'

test.each<[string, Partial<Written>, Partial<ChatMessage>, boolean]>([
  ['the same text, a moment later', {}, { time: NOW + 30_000 }, true],
  ['on a phone whose clock is a day off', { after: NOW - 86_401_000 }, { time: NOW - 86_400_000 }, true],
  ['the same text of last week', { after: NOW - 1000 }, { time: NOW - 604_800_000 }, false],
  ['the same text of a moment ago', { after: NOW - 1000 }, { time: NOW - 2000 }, false],
  ['another text', {}, { content: 'No' }, false],
  ['the same text from the other', {}, { self: false }, false],
])('a message that seemed to have failed has arrived when the server has it: %s', (_, mine, row, isSame) => {
  expect(isMatched(written(mine), row)).toBe(isSame)
})

test('a message that was sent is not mistaken for the same words that failed after it', () => {
  const sent = message(7, { self: true, content: 'Yes', time: NOW })
  expect(isMatched(written({ writtenAt: NOW + 1500 }), {}, sent)).toBe(false)
})

test('whoever has read a message has read those before it; what did not go out is not read', () => {
  const mine = (id: number, status: ChatMessage['status']) => message(id, { self: true, status })
  const marked = markEarlierAsRead([mine(1, 'UNREAD'), mine(2, 'FAILED'), message(3, { status: 'UNREAD' }), mine(4, 'READ'), mine(5, 'UNREAD')])
  expect(marked.map(({ status }) => status)).toEqual(['READ', 'FAILED', 'UNREAD', 'READ', 'UNREAD'])
})

test('the support’s chat and the conversation with its agent are one from the moment that one holds the newest message of the other', async () => {
  const [support, agent, trader] = ['0', 'agent', 'trader'].map(userId => ({ uid: '1', userId }))
  await addServerMessages(support!, createMessagesUpTo(3, 3), true)
  await addServerMessages(agent!, [message(3), message(4)], true)
  await addMessage(agent!, message(5))
  // the same text is not enough: the id must match, or the time if there is no id
  expect(await mergeIntoSupportChat(trader!, { messageId: 99, content: 'No. 3', time: NOW + 3000 })).toBe(false)
  expect(await mergeIntoSupportChat(trader!, { content: 'No. 3', time: NOW + 3001 })).toBe(false)
  expect(await mergeIntoSupportChat(agent!, { messageId: 3, time: NOW + 3000 })).toBe(true)
  for (const door of [support!, agent!]) expect(ids(await getSessionMessages(door))).toEqual(range(1, 5))
  expect(await mergeIntoSupportChat(trader!, { content: 'No. 3', time: NOW + 3000 })).toBe(true)
})
