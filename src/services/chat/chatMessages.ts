import { recordStore, startingWith } from '@/platform/recordStore'
import type { Id } from '@/utils/server/read'
import { joinAnswer, unbroken, type Answer, type ChatMessage } from './messages'

/** A conversation of the signed-in user with one other person. */
export interface Chat {
  /** Who was signed in when it was opened. */
  uid: string
  /** "0" when it was opened without a conversation's id, as from a trader's page. */
  sessionId: string
  userId: string
}

const MOST = 1000
export const PAGE = 20

/** By person, not by conversation: whichever way a chat was opened, it shows what the two wrote to each other. */
type Kept = ChatMessage & { uid: string; with: string }
const disk = recordStore<Kept>('messages', { indexes: { order: ['uid', 'with', 'time', 'id'], local: ['uid', 'with', 'local'] } })

const place = ({ uid, userId }: Chat): [string, string] => [uid, userId]
const keyOf = (chat: Chat, id: Id) => [...place(chat), String(id)]
const entry = (chat: Chat, message: ChatMessage): [string[], Kept] => [keyOf(chat, message.id), { ...message, uid: chat.uid, with: chat.userId }]

let last: Promise<unknown> = Promise.resolve()

/** One piece of work at a time, in the order in which it was asked for: most of it reads before it writes. */
function inTurn<T>(work: () => Promise<T>) {
  const mine = last.then(work, work)
  last = mine
  return mine
}

/** The newest messages on this phone, or the newest before one; none where the phone does not know what came before. */
export const getSessionMessages = (chat: Chat, before?: ChatMessage) =>
  inTurn(async (): Promise<ChatMessage[]> => {
    const within = before ? IDBKeyRange.bound(place(chat), [...place(chat), before.time, before.id]) : startingWith(...place(chat))
    const found = (await disk.list({ index: 'order', within, backwards: true, limit: before ? PAGE + 1 : PAGE })).reverse()
    if (!before) return unbroken(found)
    const known = found.pop()
    return known?.id === before.id && !known.gap ? unbroken(found) : []
  })

/** Keeps what the server answered. */
export const addMessages = (chat: Chat, answer: Answer) =>
  inTurn(async () => {
    const { rows } = answer
    if (!rows.length) return
    const [known, unnamed] = await Promise.all([
      disk.getAll(rows.map(({ id }) => keyOf(chat, id))),
      disk.list({ index: 'local', within: [...place(chat), 'unnamed'] }),
    ])
    const { messages, replaced } = joinAnswer(answer, id => known[rows.findIndex(row => row.id === id)], unnamed)
    await disk.putAll(
      messages.map(message => entry(chat, message)),
      replaced.map(({ id }) => keyOf(chat, id)),
    )
    await dropOldest(chat)
  })

async function dropOldest(chat: Chat) {
  const all = startingWith(...place(chat))
  const surplus = (await disk.count(all)) - MOST
  if (surplus <= 0) return
  const oldest = await disk.list({ index: 'order', within: all, limit: surplus })
  await disk.putAll(
    [],
    oldest.map(({ id }) => keyOf(chat, id)),
  )
}

/** Keeps a message that was written here, from its first moment. */
export const addMessage = (chat: Chat, message: ChatMessage) =>
  inTurn(async () => {
    const kept = await disk.putAll([entry(chat, message)])
    await dropOldest(chat)
    return kept
  })

/** Changes what is still kept of these messages: the server's copy may have taken the place of one. */
export const updateMessages = (chat: Chat, ids: readonly Id[], change: Partial<ChatMessage>) =>
  inTurn(async () => {
    const keys = ids.map(id => keyOf(chat, id))
    const known = (await disk.getAll(keys)).filter(message => message !== undefined)
    if (known.length) await disk.putAll(known.map(message => entry(chat, { ...message, ...change })), keys)
  })

export const deleteMessages = (uid: string, userId: string) => disk.delete(startingWith(uid, userId))
