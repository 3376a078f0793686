import { beforeEach, expect, test, vi } from 'vitest'
import type { MessageRow } from '@/api/message'

vi.mock('@/api/message', () => ({ sendMessage: vi.fn(), getMessageDetailList: vi.fn() }))

let uid = 0
/** The conversation on the server; undefined while the server cannot be reached. */
let serverMessages: MessageRow[] | undefined
const getChat = () => ({ uid: String(uid), sessionId: '0', userId: '7' })
const failToConnect = () => Promise.reject(new Error('Network error'))

/** Simulates an app start with the stored data. */
async function startApp() {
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
    return serverMessages ? { data: { list: serverMessages, receivedCount: serverMessages.length } } : failToConnect()
  }) as never)
  const outbox = await import('./outbox')
  await outbox.loadOutbox(getChat().uid)
  return {
    ...outbox,
    ...(await import('./delivery')),
    ...(await import('./chatMessages')),
    user,
    send,
    getMessageDetailList,
    getSentTexts: () => send.mock.calls.map(([{ content }]) => content),
  }
}

beforeEach(() => {
  uid++
  serverMessages = []
  vi.restoreAllMocks()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.useFakeTimers({ toFake: ['Date', 'performance'] })
})

test('a message is shown while it is being sent, and then gets its id from the server', async () => {
  const { sendText, send, getOutgoingMessagesOfChat, getSessionMessages } = await startApp()
  let respond = (_: object) => {}
  send.mockReturnValueOnce(new Promise(resolve => (respond = resolve)) as never)
  const sent = sendText(getChat(), ' Yes ')
  expect(getOutgoingMessagesOfChat(getChat())).toMatchObject([{ content: 'Yes', status: 'SENDING' }])
  expect(getOutgoingMessagesOfChat({ ...getChat(), uid: 'another' })).toEqual([])
  respond({ data: { id: 8 } })
  expect(await sent).toMatchObject({ id: 8, status: 'SENT' })
  expect(send).toHaveBeenLastCalledWith({ receiverId: '7', content: 'Yes', source: 'TRAVEL_PRODUCT', type: 'text' })
  expect(await getSessionMessages(getChat())).toMatchObject([{ id: 8, status: 'SENT' }])
})

test('messages are sent one after another, and not after another user has signed in', async () => {
  const { sendText, send, getSentTexts, user } = await startApp()
  let respond = (_: object) => {}
  send.mockImplementation((() => new Promise(resolve => (respond = resolve))) as never)
  const [, second, third] = ['one', 'two', 'three'].map(content => sendText(getChat(), content))
  expect(getSentTexts()).toEqual(['one'])
  respond({ data: { id: 1 } })
  await vi.waitFor(() => expect(getSentTexts()).toEqual(['one', 'two']))
  user.SETUID('another')
  respond({ data: { id: 2 } })
  expect(await second).toMatchObject({ status: 'SENT' })
  expect(await third).toMatchObject({ status: 'FAILED' })
  expect(getSentTexts()).toEqual(['one', 'two'])
})

test('no messages are stored after the user has signed out', async () => {
  const { sendText, send, resolveUnconfirmedMessages, getSessionMessages, user } = await startApp()
  const ownChat = getChat()
  send.mockImplementationOnce(failToConnect)
  serverMessages = undefined
  await sendText(ownChat, 'No')
  serverMessages = [createServerMessage({ content: 'No' })]
  const resolving = resolveUnconfirmedMessages(ownChat.uid)
  let respond = (_: object) => {}
  send.mockReturnValueOnce(new Promise(resolve => (respond = resolve)) as never)
  const sent = sendText(ownChat, 'Yes')
  user.LOGOUT()
  respond({ data: { id: 8 } })
  await Promise.all([sent, resolving])
  expect(await getSessionMessages(ownChat)).toEqual([])
})

test('unconfirmed messages are not looked for after another user has signed in', async () => {
  const { sendText, send, resolveUnconfirmedMessages, getSessionMessages, user } = await startApp()
  const ownChat = getChat()
  send.mockImplementation(failToConnect)
  serverMessages = undefined
  await sendText(ownChat, 'Yes')
  serverMessages = [createServerMessage()]
  user.SETUID('another')
  await resolveUnconfirmedMessages(ownChat.uid)
  expect(await getSessionMessages(ownChat)).toEqual([])
})

test('a message that has not arrived after an hour is not looked for again', async () => {
  const { sendText, deliverMessage, send, resolveUnconfirmedMessages, getMessageDetailList } = await startApp()
  send.mockImplementation(failToConnect)
  const failed = await sendText(getChat(), 'Yes')
  const isLookedFor = async () => {
    vi.mocked(getMessageDetailList).mockClear()
    await resolveUnconfirmedMessages(getChat().uid)
    return vi.mocked(getMessageDetailList).mock.calls.length > 0
  }
  expect(await isLookedFor()).toBe(true)
  vi.advanceTimersByTime(3_600_000)
  // unless the user sends it again during the search, and that response is lost too
  let respond = (_: object) => {}
  vi.mocked(getMessageDetailList).mockReturnValueOnce(new Promise(resolve => (respond = resolve)) as never)
  const searching = resolveUnconfirmedMessages(getChat().uid)
  await deliverMessage(failed)
  respond({ data: { list: [], receivedCount: 0 } })
  await searching
  expect(await isLookedFor()).toBe(true)
  vi.advanceTimersByTime(3_600_000)
  const messages = serverMessages
  serverMessages = undefined
  expect(await isLookedFor()).toBe(true)
  serverMessages = messages
  expect(await isLookedFor()).toBe(true)
  expect(await isLookedFor()).toBe(false)
})

test('a message that fails because the session has expired is sent after the next sign-in', async () => {
  const { sendText, send, user } = await startApp()
  const { SignInRequiredError } = await import('@/utils/server/errors')
  send.mockRejectedValueOnce(new SignInRequiredError({})).mockResolvedValueOnce({ code: 200, data: { id: 1 } })
  const sent = sendText(getChat(), 'Yes')
  user.LOGOUT()
  await vi.waitFor(() => expect(send).toHaveBeenCalledTimes(1))
  user.LOGIN({ token: 'new' })
  expect(send).toHaveBeenCalledTimes(1)
  user.SETUID(uid)
  expect(await sent).toMatchObject({ status: 'SENT' })
})

const createServerMessage = (fields: Partial<MessageRow> = {}): MessageRow => ({
  id: 7,
  userId: uid,
  content: 'Yes',
  time: Date.now(),
  ...fields,
})

test('after a lost response, a message is sent again only if it has not arrived', async () => {
  const { sendText, deliverMessage, send, findOutgoingMessage } = await startApp()
  send.mockImplementation(async () => {
    serverMessages!.push(createServerMessage())
    return failToConnect()
  })
  expect(await sendText(getChat(), 'Yes')).toMatchObject({ id: 7, status: 'SENT' })

  send.mockImplementation(failToConnect)
  const failed = await sendText(getChat(), 'No')
  expect(failed).toMatchObject({ status: 'FAILED' })
  // the outcome is unknown
  serverMessages = undefined
  await deliverMessage(failed)
  expect(send).toHaveBeenCalledTimes(2)
  // the message arrived late, and others have been written since
  serverMessages = [
    createServerMessage({ id: 9, content: 'No' }),
    ...Array.from({ length: 3 }, (_, index) =>
      createServerMessage({ id: index + 10, userId: 7, time: Date.now() + index }),
    ),
  ]
  expect(await deliverMessage(findOutgoingMessage(failed.key)!)).toMatchObject({ id: 9, status: 'SENT' })
  expect(send).toHaveBeenCalledTimes(2)
})

test('messages that were being sent when the app was closed are sent again only if they have not arrived', async () => {
  const first = await startApp()
  first.send.mockReturnValue(new Promise(() => {}))
  for (const content of ['Yes', 'No']) void first.sendText({ ...getChat(), userId: content }, content)
  const { getOutgoingMessagesOfUser: getOutgoingOfUser, deliverMessage, send, getSentTexts } = await startApp()
  const interruptedMessages = getOutgoingOfUser(getChat().uid)
  expect(interruptedMessages.map(({ status }) => status)).toEqual(['FAILED', 'FAILED'])
  serverMessages = [createServerMessage()]
  send.mockResolvedValue({ code: 200, data: { id: 8 } })
  for (const message of interruptedMessages) expect(await deliverMessage(message)).toMatchObject({ status: 'SENT' })
  expect(getSentTexts()).toEqual(['No'])
})

test('if the phone’s storage is full, unsent messages are kept until the app is closed', async () => {
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  const { sendText, deliverMessage, send, getUnsentMessagesOfUser: getUnsentOfUser } = await startApp()
  const { RefusedError } = await import('@/utils/server/errors')
  send.mockRejectedValueOnce(new RefusedError('Busy')).mockResolvedValueOnce({ code: 200, data: {} })
  const failed = await sendText(getChat(), 'Yes')
  expect(getUnsentOfUser(getChat().uid)).toEqual([failed])
  await deliverMessage(failed)
  expect(getUnsentOfUser(getChat().uid)).toEqual([])
})
