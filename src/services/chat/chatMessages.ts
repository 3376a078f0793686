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
type Kept = ChatMessage & { uid: string; with: string }
const disk = openRecordStore<Kept>('messages', { indexes: { order: ['uid', 'with', 'time', 'id'] }, version: 2 })

const place = ({ uid, userId }: ChatKey): [string, string] => [uid, getContactId(userId)]
const keyOf = (chat: ChatKey, id: Id) => [...place(chat), String(id)]
const entry = (chat: ChatKey, message: ChatMessage): [string[], Kept] => [keyOf(chat, message.id), { ...message, uid: chat.uid, with: getContactId(chat.userId) }]

let last: Promise<unknown> = Promise.resolve()

/** Runs storage operations one after another, because most of them read before they write. */
function inTurn<T>(work: () => Promise<T>) {
  const mine = last.then(work, work)
  last = mine
  return mine
}

/** Returns the newest stored messages, or the newest ones before `before`. Returns none if there is a gap in between. */
export const getSessionMessages = (chat: ChatKey, before?: ChatMessage) =>
  inTurn(async (): Promise<ChatMessage[]> => {
    const keyRange = before ? IDBKeyRange.bound(place(chat), [...place(chat), before.time, before.id]) : createPrefixRange(...place(chat))
    const found = (await disk.list({ index: 'order', keyRange: keyRange, descending: true, limit: before ? MESSAGES_PER_PAGE + 1 : MESSAGES_PER_PAGE })).reverse()
    if (!before) return dropBeforeGap(found)
    const known = found.pop()
    return known?.id === before.id && !known.gap ? dropBeforeGap(found) : []
  })

/** Merges a page from the server with the stored messages, stores and returns it. `written` are own messages that the page may contain. */
export const addMessages = (chat: ChatKey, answer: MessagePage, written?: readonly Written[]) =>
  inTurn(async () => {
    const { rows } = answer
    if (!rows.length) return []
    const known = await disk.getAll(rows.map(({ id }) => keyOf(chat, id)))
    const messages = mergeMessagePage(answer, id => known[rows.findIndex(row => row.id === id)], written)
    await disk.putAll(messages.map(message => entry(chat, message)))
    await dropOldest(chat)
    return messages
  })

async function dropOldest(chat: ChatKey) {
  const all = createPrefixRange(...place(chat))
  const surplus = (await disk.count(all)) - MAX_STORED_MESSAGES
  if (surplus <= 0) return
  const oldest = await disk.list({ index: 'order', keyRange: all, limit: surplus })
  await disk.putAll(
    [],
    oldest.map(({ id }) => keyOf(chat, id)),
  )
}

/** Stores a message sent from this phone, unless it has already been loaded from the server. */
export const addMessage = (chat: ChatKey, message: ChatMessage) =>
  inTurn(async () => {
    if (await disk.get(keyOf(chat, message.id))) return
    await disk.putAll([entry(chat, { ...message, local: true })])
    await dropOldest(chat)
  })

/** Changes those of the messages that are still stored. */
export const updateMessages = (chat: ChatKey, ids: readonly Id[], change: Partial<ChatMessage>) =>
  inTurn(async () => {
    const known = (await disk.getAll(ids.map(id => keyOf(chat, id)))).filter(message => message !== undefined)
    if (known.length) await disk.putAll(known.map(message => entry(chat, { ...message, ...change })))
  })

export const deleteMessages = (chat: ChatKey) => inTurn(() => disk.delete(createPrefixRange(...place(chat))))

/** The newest message of a conversation in the server's list. */
interface Newest {
  messageId?: Id
  content?: string
  time: number
}

/** Whether the support chat contains this message. */
async function isSupports(uid: string, { messageId, content, time }: Newest) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  if (messageId !== undefined) return (await disk.get(keyOf(chat, messageId))) !== undefined
  const sameTime = await disk.list({ index: 'order', keyRange: createPrefixRange(...place(chat), time) })
  return sameTime.some(message => [message.content, message.translated].includes(content))
}

/**
 * The server lists the support chat under an agent's id. If the newest message of a conversation is in the support chat,
 * remembers the agent's id, moves the stored messages to the support chat and returns true.
 */
export const mergeIntoSupportChat = (chat: ChatKey, newest: Newest) =>
  inTurn(async () => {
    if (place(chat)[1] === SUPPORT_CONTACT_ID || !(await isSupports(chat.uid, newest))) return false
    const old = await disk.list({ keyRange: createPrefixRange(...place(chat)) })
    const former = old.map(({ id }) => keyOf(chat, id))
    storeSupportAgent(chat.userId)
    const known = await disk.getAll(old.map(({ id }) => keyOf(chat, id)))
    await disk.putAll(
      old.filter((_, index) => !known[index]).map(message => entry(chat, message)),
      former,
    )
    return true
  })
