import { beforeEach, expect, test, vi } from 'vitest'
import { addMessage, addMessages, getSessionMessages, mergeIntoSupportChat } from './chatMessages'
import { mergeMessagePage, markEarlierAsRead, type ChatMessage, type Written } from './messages'

let chat: { uid: string; userId: string }
let contactCount = 0
beforeEach(() => {
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  chat = { uid: '1', userId: String(++contactCount) }
})

const NOW = 1_800_000_000_000
const message = (id: number | string, fields: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  self: false,
  content: `No. ${id}`,
  time: NOW + Number(id) * 1000,
  status: 'READ',
  ...fields,
})
const addServerMessages = (participants: typeof chat, rows: ChatMessage[], isStart = false) =>
  addMessages(participants, { rows, isStart })
const createMessagesUpTo = (end: number, count = 20) =>
  Array.from({ length: count }, (_, index) => message(end - count + 1 + index))
const getIds = (messages: readonly ChatMessage[]) => messages.map(({ id }) => id)
const range = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

test.each<[string, Partial<ChatMessage>, string | undefined]>([
  ['keeps its translation', { language: 'en' }, 'Salam'],
  ['loses its translation if the server has removed it', { language: 'en', translated: '' }, ''],
  ['loses its translation after a language change', { language: 'ar' }, undefined],
])('a message that is loaded again is stored once and %s', async (_, changes, translated) => {
  const id = 12345678901
  await addServerMessages(chat, [message(id, { time: NOW, translated: 'Salam', language: 'en', avatar: 'a.jpg' })])
  await addServerMessages(chat, [message(id, { time: NOW, status: 'UNREAD', ...changes })])
  expect(await getSessionMessages(chat)).toMatchObject([{ id, status: 'UNREAD', translated, avatar: 'a.jpg' }])
})

test('messages are stored separately for each contact and each user of the app', async () => {
  await addServerMessages(chat, [message(1)])
  await addServerMessages({ ...chat, userId: 'other' }, [message(2)])
  await addServerMessages({ ...chat, uid: '2' }, [message(3)])
  expect(getIds(await getSessionMessages(chat))).toEqual([1])
})

test('pages have no missing or duplicate messages, and end where messages are not stored', async () => {
  await addServerMessages(chat, createMessagesUpTo(20))
  await addServerMessages(chat, createMessagesUpTo(60))
  const newest = await getSessionMessages(chat)
  expect(getIds(newest)).toEqual(range(41, 60))
  expect(await getSessionMessages(chat, newest[0])).toEqual([])
  // the server returns the messages before 41, which close the gap
  await addServerMessages(chat, [...createMessagesUpTo(40), newest[0]!])
  const older = await getSessionMessages(chat, newest[0])
  expect(getIds(older)).toEqual(range(21, 40))
  await addServerMessages(chat, [...createMessagesUpTo(20), older[0]!])
  expect(getIds(await getSessionMessages(chat, older[0]))).toEqual(range(1, 20))
})

test('only the newest 1000 messages of a chat are stored', async () => {
  await addServerMessages(chat, createMessagesUpTo(1000, 1000))
  await addServerMessages(chat, createMessagesUpTo(1003, 5))
  let [oldest] = await getSessionMessages(chat)
  for (let page; (page = await getSessionMessages(chat, oldest)).length;) oldest = page[0]
  expect(oldest!.id).toBe(4)
})

const createWrittenMessage = (fields: Partial<Written> = {}): Written => ({
  ...message('here', { self: true, content: 'Yes', time: NOW, status: 'FAILED' }),
  key: 'here',
  uid: '1',
  to: '7',
  writtenAt: NOW,
  ...fields,
})
/** Whether the server's row is matched with the message written here. */
const isMatched = (writtenMessage: Written, row: Partial<ChatMessage>, storedMessage?: ChatMessage) =>
  mergeMessagePage(
    { rows: [message(7, { self: true, content: 'Yes', time: NOW, ...row })], isStart: true },
    () => storedMessage,
    [writtenMessage],
  )[0]!.key === 'here'

test.each<[string, Partial<Written>, Partial<ChatMessage>, boolean]>([
  ['the same text at a similar time matches', {}, { time: NOW + 30_000 }, true],
  [
    'the same text matches if the phone’s clock is wrong by a day',
    { after: NOW - 86_401_000 },
    { time: NOW - 86_400_000 },
    true,
  ],
  ['the same text from last week does not match', { after: NOW - 1000 }, { time: NOW - 604_800_000 }, false],
  ['the same text from a moment earlier does not match', { after: NOW - 1000 }, { time: NOW - 2000 }, false],
  ['a different text does not match', {}, { content: 'No' }, false],
  ['the same text from the other person does not match', {}, { self: false }, false],
])('a failed message is compared with a message from the server: %s', (_, writtenMessage, row, isSame) => {
  expect(isMatched(createWrittenMessage(writtenMessage), row)).toBe(isSame)
})

test('a failed message does not match an earlier one with the same text that is already stored', () => {
  const sent = message(7, { self: true, content: 'Yes', time: NOW })
  expect(isMatched(createWrittenMessage({ writtenAt: NOW + 1500 }), {}, sent)).toBe(false)
})

test('the user’s messages before a read one are marked as read, except unsent ones', () => {
  const createOwnMessage = (id: number, status: ChatMessage['status']) => message(id, { self: true, status })
  const marked = markEarlierAsRead([
    createOwnMessage(1, 'UNREAD'),
    createOwnMessage(2, 'FAILED'),
    message(3, { status: 'UNREAD' }),
    createOwnMessage(4, 'READ'),
    createOwnMessage(5, 'UNREAD'),
  ])
  expect(marked.map(({ status }) => status)).toEqual(['READ', 'FAILED', 'UNREAD', 'READ', 'UNREAD'])
})

test('a conversation is merged into the support chat if that contains its newest message', async () => {
  const [support, agent, trader] = ['0', 'agent', 'trader'].map(userId => ({ uid: '1', userId }))
  await addServerMessages(support!, createMessagesUpTo(3, 3), true)
  await addServerMessages(agent!, [message(3), message(4)], true)
  await addMessage(agent!, message(5))
  // the same text is not enough: the id must match, or the time if there is no id
  expect(await mergeIntoSupportChat(trader!, { messageId: 99, content: 'No. 3', time: NOW + 3000 })).toBe(false)
  expect(await mergeIntoSupportChat(trader!, { content: 'No. 3', time: NOW + 3001 })).toBe(false)
  expect(await mergeIntoSupportChat(agent!, { messageId: 3, time: NOW + 3000 })).toBe(true)
  for (const participants of [support!, agent!])
    expect(getIds(await getSessionMessages(participants))).toEqual(range(1, 5))
  expect(await mergeIntoSupportChat(trader!, { content: 'No. 3', time: NOW + 3000 })).toBe(true)
})
