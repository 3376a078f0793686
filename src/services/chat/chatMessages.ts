import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import type { Id } from '@/utils/server/read'
import { mergeMessagePage, dropBeforeGap, type MessagePage, type ChatMessage, type Written } from './messages'
import { getContactId, storeSupportAgent, SUPPORT_CONTACT_ID } from './support'

/** A conversation between the signed-in user and another person. */
export interface Chat {
  /** The user who was signed in when the chat was opened. */
  uid: string
  /** "0" if the chat was opened without a conversation id, for example from a trader's page. */
  sessionId: string
  userId: string
  name?: string
  /** The subject of the messages, such as "TRADE". */
  source?: string
}

/** Identifies the stored messages of a chat. */
export type ChatKey = Pick<Chat, 'uid' | 'userId'>

const MAX_STORED_MESSAGES = 1000
export const MESSAGES_PER_PAGE = 20

/** Messages are stored by person, not by conversation id, because a chat can be opened without an id. */
type StoredMessage = ChatMessage & { uid: string; with: string }
const messageStore = openRecordStore<StoredMessage>('messages', { indexes: { order: ['uid', 'with', 'time', 'id'] }, version: 2 })

const getChatPrefix = ({ uid, userId }: ChatKey): [string, string] => [uid, getContactId(userId)]
const buildKey = (chat: ChatKey, id: Id) => [...getChatPrefix(chat), String(id)]
const buildEntry = (chat: ChatKey, message: ChatMessage): [string[], StoredMessage] => [buildKey(chat, message.id), { ...message, uid: chat.uid, with: getContactId(chat.userId) }]

let last: Promise<unknown> = Promise.resolve()

/** Runs storage operations one after another, because most of them read before they write. */
function runInOrder<T>(work: () => Promise<T>) {
  const result = last.then(work, work)
  last = result
  return result
}

/** Returns the newest stored messages, or the newest ones before `before`. Returns none if there is a gap in between. */
export const getSessionMessages = (chat: ChatKey, before?: ChatMessage) =>
  runInOrder(async (): Promise<ChatMessage[]> => {
    const keyRange = before ? IDBKeyRange.bound(getChatPrefix(chat), [...getChatPrefix(chat), before.time, before.id]) : createPrefixRange(...getChatPrefix(chat))
    const found = (await messageStore.list({ index: 'order', keyRange, descending: true, limit: before ? MESSAGES_PER_PAGE + 1 : MESSAGES_PER_PAGE })).reverse()
    if (!before) return dropBeforeGap(found)
    const known = found.pop()
    return known?.id === before.id && !known.gap ? dropBeforeGap(found) : []
  })

/** Merges a page from the server with the stored messages, stores and returns it. `written` are own messages that the page may contain. */
export const addMessages = (chat: ChatKey, answer: MessagePage, written?: readonly Written[]) =>
  runInOrder(async () => {
    const { rows } = answer
    if (!rows.length) return []
    const known = await messageStore.getAll(rows.map(({ id }) => buildKey(chat, id)))
    const messages = mergeMessagePage(answer, id => known[rows.findIndex(row => row.id === id)], written)
    await messageStore.putAll(messages.map(message => buildEntry(chat, message)))
    await dropOldest(chat)
    return messages
  })

async function dropOldest(chat: ChatKey) {
  const all = createPrefixRange(...getChatPrefix(chat))
  const surplus = (await messageStore.count(all)) - MAX_STORED_MESSAGES
  if (surplus <= 0) return
  const oldest = await messageStore.list({ index: 'order', keyRange: all, limit: surplus })
  await messageStore.putAll(
    [],
    oldest.map(({ id }) => buildKey(chat, id)),
  )
}

/** Stores a message sent from this phone, unless it has already been loaded from the server. */
export const addMessage = (chat: ChatKey, message: ChatMessage) =>
  runInOrder(async () => {
    if (await messageStore.get(buildKey(chat, message.id))) return
    await messageStore.putAll([buildEntry(chat, { ...message, local: true })])
    await dropOldest(chat)
  })

/** Changes those of the messages that are still stored. */
export const updateMessages = (chat: ChatKey, ids: readonly Id[], change: Partial<ChatMessage>) =>
  runInOrder(async () => {
    const known = (await messageStore.getAll(ids.map(id => buildKey(chat, id)))).filter(message => message !== undefined)
    if (known.length) await messageStore.putAll(known.map(message => buildEntry(chat, { ...message, ...change })))
  })

export const deleteMessages = (chat: ChatKey) => runInOrder(() => messageStore.delete(createPrefixRange(...getChatPrefix(chat))))

/** The newest message of a conversation in the server's list. */
interface Newest {
  messageId?: Id
  content?: string
  time: number
}

/** Whether the support chat contains this message. */
async function isSupportMessage(uid: string, { messageId, content, time }: Newest) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  if (messageId !== undefined) return (await messageStore.get(buildKey(chat, messageId))) !== undefined
  const sameTime = await messageStore.list({ index: 'order', keyRange: createPrefixRange(...getChatPrefix(chat), time) })
  return sameTime.some(message => [message.content, message.translated].includes(content))
}

/**
 * The server lists the support chat under an agent's id. If the newest message of a conversation is in the support chat,
 * remembers the agent's id, moves the stored messages to the support chat and returns true.
 */
export const mergeIntoSupportChat = (chat: ChatKey, newest: Newest) =>
  runInOrder(async () => {
    if (getChatPrefix(chat)[1] === SUPPORT_CONTACT_ID || !(await isSupportMessage(chat.uid, newest))) return false
    const old = await messageStore.list({ keyRange: createPrefixRange(...getChatPrefix(chat)) })
    const former = old.map(({ id }) => buildKey(chat, id))
    storeSupportAgent(chat.userId)
    const known = await messageStore.getAll(old.map(({ id }) => buildKey(chat, id)))
    await messageStore.putAll(
      old.filter((_, index) => !known[index]).map(message => buildEntry(chat, message)),
      former,
    )
    return true
  })
