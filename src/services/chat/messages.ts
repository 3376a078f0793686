import type { MessageRow, MessageStatus } from '@/api/message'
import { serverNow } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'

/** One message, as the chat shows it and the phone keeps it. */
export interface ChatMessage {
  id: Id
  /** The first id of a message that was written here: what it is on the screen stays when the server names it. */
  key?: Id
  /** Written by the user. */
  self: boolean
  senderId?: Id
  nickname?: string
  avatar?: string
  content: string
  translated?: string
  time: number
  status: MessageStatus
  /** Written on this phone and not yet seen in an answer of the server, which has given it an id or not. */
  local?: 'unnamed' | 'named'
  /** The newest message that the server had when this one was written. */
  after?: number
  /** What came before it is not on this phone. */
  gap?: true
}

export const inOrder = (a: ChatMessage, b: ChatMessage) => a.time - b.time || (a.id < b.id ? -1 : 1)

export const fromRow = ({ id, userId, nickname, avatar, content = '', translated, time, createTime, status = 'SENT' }: MessageRow, uid: Id): ChatMessage => ({
  id,
  self: String(userId) === String(uid),
  senderId: userId,
  nickname,
  avatar,
  content,
  translated,
  time: time ?? createTime ?? serverNow(),
  status,
})

/** Whoever has read a message has read those before it, of which an answer with the newest says nothing. */
export function withReadMarks(messages: readonly ChatMessage[]) {
  const last = messages.findLastIndex(({ self, status }) => self && status === 'READ')
  return messages.map((message, index): ChatMessage => (index < last && message.self && ['SENT', 'UNREAD'].includes(message.status) ? { ...message, status: 'READ' } : message))
}

/** How far the moments of one message may lie apart: it travels, and clocks disagree. */
const NEAR = 120_000

/** Whether the server has this message after all, although its answer never came. */
const isSame = (local: ChatMessage, { self, content, time }: ChatMessage) =>
  self && content.trim() === local.content && (Math.abs(time - local.time) < NEAR || (local.after !== undefined && time > local.after))

/** Messages as the server answered them, without others between them. */
export interface Answer {
  rows: readonly ChatMessage[]
  /** There is nothing before the first of them. */
  isStart: boolean
}

/**
 * What an answer says about the messages that are known: its rows with what was known beyond them, and the messages
 * written here whose place they take.
 */
export function joinAnswer({ rows, isStart }: Answer, known: (id: Id) => ChatMessage | undefined, unnamed: readonly ChatMessage[]) {
  const replaced = new Set<ChatMessage>()
  const messages = rows.toSorted(inOrder).map((row, index): ChatMessage => {
    const old = known(row.id)
    const distance = (message: ChatMessage) => Math.abs(message.time - row.time)
    const [copy] = old ? [] : unnamed.filter(message => !replaced.has(message) && isSame(message, row)).sort((a, b) => distance(a) - distance(b))
    if (copy) replaced.add(copy)
    const isCut = index === 0 && !isStart && (!old || old.gap === true || old.local !== undefined)
    return { ...row, key: (old ?? copy)?.key, nickname: row.nickname || old?.nickname, avatar: row.avatar || old?.avatar, translated: row.translated || old?.translated, gap: isCut || undefined }
  })
  return { messages, replaced: [...replaced] }
}

/** Without what lies beyond a gap, of messages in order. */
export const unbroken = (messages: readonly ChatMessage[]) => messages.slice(Math.max(0, messages.findLastIndex(({ gap }) => gap)))
