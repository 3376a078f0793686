import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import type { Id } from '@/utils/server/read'
import { mergeMessagePage, removeMessagesBeforeGap, type MessagePage, type ChatMessage, type Written } from './messages'
import { getContactId, storeSupportAgent, SUPPORT_CONTACT_ID } from './support'

/** Identifies a chat between a user of the app and another person. It need not be open. */
export interface Chat {
  /** The user of the app. Another one may have signed in since the chat was opened. */
  uid: string
  /**
   * The conversation's id on the server; "0" if unknown, for example in a chat that was opened from a trader's page.
   */
  sessionId: string
  /** The other person. */
  userId: string
  name?: string
  /** The subject of the messages, such as "TRADE". */
  source?: string
}

/** The user of the app (`uid`) and the other person (`userId`). Messages are stored under these two ids. */
export type ChatParticipants = Pick<Chat, 'uid' | 'userId'>

const MAX_STORED_MESSAGES = 1000
export const MESSAGES_PER_PAGE = 20

/**
 * Stored by the other person's id (`with`), not by the conversation's id, which may be unknown when a chat is opened.
 */
type StoredChatMessage = ChatMessage & { uid: string; with: string }
const messageStore = openRecordStore<StoredChatMessage>('messages', {
  indexes: { order: ['uid', 'with', 'time', 'id'] },
})

const getChatKeyPrefix = ({ uid, userId }: ChatParticipants): [string, string] => [uid, getContactId(userId)]
const buildKey = (chat: ChatParticipants, id: Id) => [...getChatKeyPrefix(chat), String(id)]
const buildEntry = (chat: ChatParticipants, message: ChatMessage): [string[], StoredChatMessage] => [
  buildKey(chat, message.id),
  { ...message, uid: chat.uid, with: getContactId(chat.userId) },
]

let lastOperation: Promise<unknown> = Promise.resolve()

/** Runs storage operations one after another, because most of them read before they write. */
function runInOrder<T>(operation: () => Promise<T>) {
  const result = lastOperation.then(operation, operation)
  lastOperation = result
  return result
}

/**
 * Reads messages from this phone's storage, never from the server: the newest ones, or those before the message
 * `before`. Returns none if the message directly before it is missing on this phone.
 */
export const getSessionMessages = (chat: ChatParticipants, before?: ChatMessage) =>
  runInOrder(async (): Promise<ChatMessage[]> => {
    const keyRange = before
      ? IDBKeyRange.bound(getChatKeyPrefix(chat), [...getChatKeyPrefix(chat), before.time, before.id])
      : createPrefixRange(...getChatKeyPrefix(chat))
    const storedMessages = (
      await messageStore.list({
        index: 'order',
        keyRange,
        descending: true,
        limit: before ? MESSAGES_PER_PAGE + 1 : MESSAGES_PER_PAGE,
      })
    ).reverse()
    if (!before) return removeMessagesBeforeGap(storedMessages)
    const previousMessage = storedMessages.pop()
    return previousMessage?.id === before.id && !previousMessage.gap ? removeMessagesBeforeGap(storedMessages) : []
  })

/**
 * Adds what is only known on this phone to a page of messages from the server, then stores and returns it. `written`
 * are messages from this phone that the page may contain.
 */
export const addMessages = (chat: ChatParticipants, messagePage: MessagePage, written?: readonly Written[]) =>
  runInOrder(async () => {
    const { rows } = messagePage
    if (!rows.length) return []
    const storedMessages = await messageStore.getAll(rows.map(({ id }) => buildKey(chat, id)))
    const messages = mergeMessagePage(messagePage, id => storedMessages[rows.findIndex(row => row.id === id)], written)
    await messageStore.putAll(messages.map(message => buildEntry(chat, message)))
    await dropOldest(chat)
    return messages
  })

async function dropOldest(chat: ChatParticipants) {
  const chatRange = createPrefixRange(...getChatKeyPrefix(chat))
  const surplusCount = (await messageStore.count(chatRange)) - MAX_STORED_MESSAGES
  if (surplusCount <= 0) return
  const oldest = await messageStore.list({ index: 'order', keyRange: chatRange, limit: surplusCount })
  await messageStore.putAll(
    [],
    oldest.map(({ id }) => buildKey(chat, id)),
  )
}

/** Stores a message sent from this phone, unless it has already been loaded from the server. */
export const addMessage = (chat: ChatParticipants, message: ChatMessage) =>
  runInOrder(async () => {
    if (await messageStore.get(buildKey(chat, message.id))) return
    await messageStore.putAll([buildEntry(chat, { ...message, local: true })])
    await dropOldest(chat)
  })

/** Changes stored messages, such as their status. Ignores messages that are no longer stored. */
export const updateMessages = (chat: ChatParticipants, ids: readonly Id[], change: Partial<ChatMessage>) =>
  runInOrder(async () => {
    const storedMessages = (await messageStore.getAll(ids.map(id => buildKey(chat, id)))).filter(
      message => message !== undefined,
    )
    if (storedMessages.length)
      await messageStore.putAll(storedMessages.map(message => buildEntry(chat, { ...message, ...change })))
  })

/** Deletes the stored messages of a chat from this phone, except unsent ones, which are in `outbox.ts`. */
export const deleteMessages = (chat: ChatParticipants) =>
  runInOrder(() => messageStore.delete(createPrefixRange(...getChatKeyPrefix(chat))))

/** The newest message of a conversation, from the server's list of conversations. */
interface NewestMessage {
  messageId?: Id
  content?: string
  time: number
}

/** Whether the stored support chat contains this message. */
async function isSupportMessage(uid: string, { messageId, content, time }: NewestMessage) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  if (messageId !== undefined) return (await messageStore.get(buildKey(chat, messageId))) !== undefined
  const sameTime = await messageStore.list({
    index: 'order',
    keyRange: createPrefixRange(...getChatKeyPrefix(chat), time),
  })
  return sameTime.some(message => [message.content, message.translated].includes(content))
}

/**
 * The server lists the support chat under an agent's id. If the newest message of a conversation is in the support
 * chat, stores the agent's id, moves the conversation's stored messages to the support chat and returns true.
 */
export const mergeIntoSupportChat = (chat: ChatParticipants, newest: NewestMessage) =>
  runInOrder(async () => {
    if (getChatKeyPrefix(chat)[1] === SUPPORT_CONTACT_ID || !(await isSupportMessage(chat.uid, newest))) return false
    const messagesToMove = await messageStore.list({ keyRange: createPrefixRange(...getChatKeyPrefix(chat)) })
    const formerKeys = messagesToMove.map(({ id }) => buildKey(chat, id))
    storeSupportAgent(chat.userId)
    const existingMessages = await messageStore.getAll(messagesToMove.map(({ id }) => buildKey(chat, id)))
    await messageStore.putAll(
      messagesToMove.filter((_, index) => !existingMessages[index]).map(message => buildEntry(chat, message)),
      formerKeys,
    )
    return true
  })
