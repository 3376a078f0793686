import { sendMessage } from '@/api/message'
import { useAppStore } from '@/store/app'
import type { Id } from '@/utils/server/read'
import { addMessage, updateMessages, type Chat } from './chatMessages'
import { settleLastMessage } from './chatSessions'
import type { ChatMessage } from './messages'

const onTheWay = new Map<Id, Promise<ChatMessage>>()
/** What was not sent and has no room on the phone stays for as long as the app runs. */
const unkept = new Map<Id, { chat: Chat; message: ChatMessage }>()

/** The last message on its way to each person: one that is written after it arrives after it. */
const queues = new Map<string, Promise<ChatMessage>>()

/** What waited is not sent in the name of somebody who has signed in meanwhile. */
async function inTurn<T>({ uid, userId }: Chat, send: () => Promise<T>) {
  const before = queues.get(userId)
  if (!before) return send()
  await before
  if (String(useAppStore().uid) !== uid) throw new Error('Signed out')
  return send()
}

/**
 * Sends a message, for the first time or again, and keeps it in each of its states, whether or not its chat stays
 * open. Settles with what became of it, and never fails: a failure is a state.
 */
export function deliver(chat: Chat, message: ChatMessage, source: string): Promise<ChatMessage> {
  const kept = addMessage(chat, { ...message, status: 'SENDING' })
  unkept.delete(message.id)
  const outcome = inTurn(chat, () => sendMessage({ receiverId: chat.userId, content: message.content, source: source || 'TRAVEL_PRODUCT', type: 'text' })).then(
    ({ data: { id, status = 'SENT' } }): Partial<ChatMessage> => ({ status, ...(id !== undefined && { id, local: 'named' }) }),
    (): Partial<ChatMessage> => ({ status: 'FAILED' }),
  )
  const done: Promise<ChatMessage> = outcome.then(change => {
    onTheWay.delete(message.id)
    if (queues.get(chat.userId) === done) queues.delete(chat.userId)
    void updateMessages(chat, [message.id], change)
    const ended = { ...message, ...change }
    settleLastMessage(chat, ended)
    if (ended.status === 'FAILED') void kept.then(isKept => isKept || unkept.set(message.id, { chat, message: ended }))
    return ended
  })
  onTheWay.set(message.id, done)
  queues.set(chat.userId, done)
  return done
}

/** The end of a message that is still on its way; nothing for one that the app left on its way when it ended. */
export const endOf = (message: ChatMessage) => onTheWay.get(message.id)

export const unkeptMessages = ({ uid, userId }: Chat) =>
  [...unkept.values()].filter(({ chat }) => chat.uid === uid && chat.userId === userId).map(({ message }) => message)
