import { openRecordStore, createPrefixRange } from '@/platform/recordStore'
import type { Id } from '@/utils/server/read'
import { mergeMessagePage, dropBeforeGap, type MessagePage, type ChatMessage, type Written } from './messages'
import { getContactId, storeSupportAgent, SUPPORT_CONTACT_ID } from './support'

/** A conversation of the signed-in user with one other person. */
export interface Chat {
  /** Who was signed in when it was opened. */
  uid: string
  /** "0" when it was opened without a conversation's id, as from a trader's page. */
  sessionId: string
  userId: string
  name?: string
  /** What its messages are about. */
  source?: string
}

/** Whose messages with whom. */
export type ChatKey = Pick<Chat, 'uid' | 'userId'>

const MAX_STORED_MESSAGES = 1000
export const MESSAGES_PER_PAGE = 20

/** By person, not by conversation: whichever way a chat was opened, it shows what the two wrote to each other. */
type Kept = ChatMessage & { uid: string; with: string }
const disk = openRecordStore<Kept>('messages', { indexes: { order: ['uid', 'with', 'time', 'id'] }, version: 2 })

const place = ({ uid, userId }: ChatKey): [string, string] => [uid, getContactId(userId)]
const keyOf = (chat: ChatKey, id: Id) => [...place(chat), String(id)]
const entry = (chat: ChatKey, message: ChatMessage): [string[], Kept] => [keyOf(chat, message.id), { ...message, uid: chat.uid, with: getContactId(chat.userId) }]

let last: Promise<unknown> = Promise.resolve()

/** One piece of work at a time, in the order in which it was asked for: most of it reads before it writes. */
function inTurn<T>(work: () => Promise<T>) {
  const mine = last.then(work, work)
  last = mine
  return mine
}

/** The newest messages on this phone, or the newest before one; none where the phone does not know what came before. */
export const getSessionMessages = (chat: ChatKey, before?: ChatMessage) =>
  inTurn(async (): Promise<ChatMessage[]> => {
    const keyRange = before ? IDBKeyRange.bound(place(chat), [...place(chat), before.time, before.id]) : createPrefixRange(...place(chat))
    const found = (await disk.list({ index: 'order', keyRange: keyRange, descending: true, limit: before ? MESSAGES_PER_PAGE + 1 : MESSAGES_PER_PAGE })).reverse()
    if (!before) return dropBeforeGap(found)
    const known = found.pop()
    return known?.id === before.id && !known.gap ? dropBeforeGap(found) : []
  })

/** Keeps what the server answered, and tells how it joins what is known; `written` may be among it. */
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

/** Keeps a message that was sent from here, unless the server has shown it already. */
export const addMessage = (chat: ChatKey, message: ChatMessage) =>
  inTurn(async () => {
    if (await disk.get(keyOf(chat, message.id))) return
    await disk.putAll([entry(chat, { ...message, local: true })])
    await dropOldest(chat)
  })

/** Changes what is still kept of these messages. */
export const updateMessages = (chat: ChatKey, ids: readonly Id[], change: Partial<ChatMessage>) =>
  inTurn(async () => {
    const known = (await disk.getAll(ids.map(id => keyOf(chat, id)))).filter(message => message !== undefined)
    if (known.length) await disk.putAll(known.map(message => entry(chat, { ...message, ...change })))
  })

export const deleteMessages = (chat: ChatKey) => inTurn(() => disk.delete(createPrefixRange(...place(chat))))

/** The newest message of a conversation, as the server's list tells it. */
interface Newest {
  messageId?: Id
  content?: string
  time: number
}

/** Whether the support's chat holds this message. */
async function isSupports(uid: string, { messageId, content, time }: Newest) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  if (messageId !== undefined) return (await disk.get(keyOf(chat, messageId))) !== undefined
  const sameTime = await disk.list({ index: 'order', keyRange: createPrefixRange(...place(chat), time) })
  return sameTime.some(message => [message.content, message.translated].includes(content))
}

/**
 * A conversation whose newest message stands in the support's chat is that chat, though an agent's id stands over it.
 * From then on both are one, with all that the phone has of either.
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
