import { beforeEach, expect, test, vi } from 'vitest'
import type { MessageRow } from '@/api/message'

vi.mock('@/api/message', () => ({ sendMessage: vi.fn(), getMessageDetailList: vi.fn() }))

let uid = 0
/** The conversation on the server; undefined while the server cannot be reached. */
let server: MessageRow[] | undefined
const chat = () => ({ uid: String(uid), sessionId: '0', userId: '7' })
const failToConnect = () => Promise.reject(new Error('Network error'))

/** Simulates an app start with the stored data. */
async function start() {
  vi.resetModules()
  const pinia = await import('pinia')
  pinia.setActivePinia(pinia.createPinia())
  const user = (await import('@/store/app')).useAppStore()
  user.LOGIN({ token: 'token' })
  user.SETUID(uid)
  const { sendMessage, getMessageDetailList } = await import('@/api/message')
  const send = vi.mocked(sendMessage).mockReset()
  vi.mocked(getMessageDetailList).mockImplementation((async () => {
    // long enough for all retries to end
    vi.advanceTimersByTime(10_000)
    return server ? { data: { list: server, receivedCount: server.length } } : failToConnect()
  }) as never)
  const outbox = await import('./outbox')
  await outbox.loadOutbox(chat().uid)
  return { ...outbox, ...(await import('./delivery')), ...(await import('./chatMessages')), user, send, words: () => send.mock.calls.map(([{ content }]) => content) }
}

beforeEach(() => {
  uid++
  server = []
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
})

test('words are a message from their first moment, and have the server’s id once it has given one', async () => {
  const { sendText, send, getOutgoingMessagesOfChat, getSessionMessages } = await start()
  let answer = (_: object) => {}
  send.mockReturnValueOnce(new Promise(resolve => (answer = resolve)) as never)
  const sent = sendText(chat(), ' Yes ')
  expect(getOutgoingMessagesOfChat(chat())).toMatchObject([{ content: 'Yes', status: 'SENDING' }])
  answer({ data: { id: 8 } })
  expect(await sent).toMatchObject({ id: 8, status: 'SENT' })
  expect(send).toHaveBeenLastCalledWith({ receiverId: '7', content: 'Yes', source: 'TRAVEL_PRODUCT', type: 'text' })
  expect(await getSessionMessages(chat())).toMatchObject([{ id: 8, status: 'SENT' }])
})

test('messages go out one after the other, and none in the name of another user', async () => {
  const { sendText, send, words, user } = await start()
  let answer = (_: object) => {}
  send.mockImplementation((() => new Promise(resolve => (answer = resolve))) as never)
  const [, second, third] = ['one', 'two', 'three'].map(content => sendText(chat(), content))
  expect(words()).toEqual(['one'])
  answer({ data: { id: 1 } })
  await vi.waitFor(() => expect(words()).toEqual(['one', 'two']))
  user.SETUID('another')
  answer({ data: { id: 2 } })
  expect(await second).toMatchObject({ status: 'SENT' })
  expect(await third).toMatchObject({ status: 'FAILED' })
  expect(words()).toEqual(['one', 'two'])
})

test('whoever has signed out leaves no message behind', async () => {
  const { sendText, send, resolveUnconfirmedMessages, getSessionMessages, user } = await start()
  const mine = chat()
  send.mockImplementationOnce(failToConnect)
  server = undefined
  await sendText(mine, 'No')
  server = [arrived({ content: 'No' })]
  const looking = resolveUnconfirmedMessages(mine.uid)
  let answer = (_: object) => {}
  send.mockReturnValueOnce(new Promise(resolve => (answer = resolve)) as never)
  const sent = sendText(mine, 'Yes')
  user.LOGOUT()
  answer({ data: { id: 8 } })
  await Promise.all([sent, looking])
  expect(await getSessionMessages(mine)).toEqual([])
})

test('nobody looks for a message among those of the next user', async () => {
  const { sendText, send, resolveUnconfirmedMessages, getSessionMessages, user } = await start()
  const mine = chat()
  send.mockImplementation(failToConnect)
  server = undefined
  await sendText(mine, 'Yes')
  server = [arrived()]
  user.SETUID('another')
  await resolveUnconfirmedMessages(mine.uid)
  expect(await getSessionMessages(mine)).toEqual([])
})

test('a message that met an ended sign-in goes out after the next one', async () => {
  const { sendText, send, user } = await start()
  const { SignInRequiredError } = await import('@/utils/server/errors')
  send.mockRejectedValueOnce(new SignInRequiredError({})).mockResolvedValueOnce({ code: 200, data: { id: 1 } })
  const sent = sendText(chat(), 'Yes')
  user.LOGOUT()
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(1))
  user.LOGIN({ token: 'new' })
  expect(send).toHaveBeenCalledTimes(1)
  user.SETUID(uid)
  expect(await sent).toMatchObject({ status: 'SENT' })
})

const arrived = (given: Partial<MessageRow> = {}): MessageRow => ({ id: 7, userId: uid, content: 'Yes', time: Date.now(), ...given })

test('a message without an answer is looked for, and goes out again only where it has not arrived', async () => {
  const { sendText, deliverMessage, send, findOutgoingMessage } = await start()
  send.mockImplementation(async () => {
    server!.push(arrived())
    return failToConnect()
  })
  expect(await sendText(chat(), 'Yes')).toMatchObject({ id: 7, status: 'SENT' })

  send.mockImplementation(failToConnect)
  const failed = await sendText(chat(), 'No')
  expect(failed).toMatchObject({ status: 'FAILED' })
  // the outcome is unknown
  server = undefined
  await deliverMessage(failed)
  expect(send).toHaveBeenCalledTimes(2)
  // the message arrived late, and others have been written since
  server = [arrived({ id: 9, content: 'No' }), ...Array.from({ length: 3 }, (_, index) => arrived({ id: index + 10, userId: 7, time: Date.now() + index }))]
  expect(await deliverMessage(findOutgoingMessage(failed.key)!)).toMatchObject({ id: 9, status: 'SENT' })
  expect(send).toHaveBeenCalledTimes(2)
})

test('what the app left on its way when it ended is looked for before it goes out again', async () => {
  const first = await start()
  first.send.mockReturnValue(new Promise(() => {}))
  for (const content of ['Yes', 'No']) void first.sendText({ ...chat(), userId: content }, content)
  const { getOutgoingMessagesOfUser: getOutgoingOfUser, deliverMessage, send, words } = await start()
  const left = getOutgoingOfUser(chat().uid)
  expect(left.map(({ status }) => status)).toEqual(['FAILED', 'FAILED'])
  server = [arrived()]
  send.mockResolvedValue({ code: 200, data: { id: 8 } })
  for (const message of left) expect(await deliverMessage(message)).toMatchObject({ status: 'SENT' })
  expect(words()).toEqual(['No'])
})

test('on a full phone what was not sent stays for as long as the app runs', async () => {
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  const { sendText, deliverMessage, send, getUnsentMessagesOfUser: getUnsentOfUser } = await start()
  const { RefusedError } = await import('@/utils/server/errors')
  send.mockRejectedValueOnce(new RefusedError('Busy')).mockResolvedValueOnce({ code: 200, data: {} })
  const failed = await sendText(chat(), 'Yes')
  expect(getUnsentOfUser(chat().uid)).toEqual([failed])
  await deliverMessage(failed)
  expect(getUnsentOfUser(chat().uid)).toEqual([])
})
