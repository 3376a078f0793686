import type { MessageRow, MessageStatus } from '@/api/message'
import { getServerTime } from '@/utils/server/clock'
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
  /** The language that it was translated into. */
  language?: string
  time: number
  status: MessageStatus
  /** Sent from this phone and not yet seen in an answer of the server. */
  local?: true
  /** What came before it is not on this phone. */
  gap?: true
}

export const compareMessages = (a: ChatMessage, b: ChatMessage) => a.time - b.time || (a.id < b.id ? -1 : 1)

export const toChatMessage = (
  { id, userId, nickname, avatar, content = '', translated, time, createTime, status = 'SENT' }: MessageRow,
  uid: Id,
  language: string,
): ChatMessage => ({
  id,
  self: String(userId) === String(uid),
  senderId: userId,
  nickname,
  avatar,
  content,
  translated,
  language,
  time: time ?? createTime ?? getServerTime(),
  status,
})

/** Whoever has read a message has read those before it, of which an answer with the newest says nothing. */
export function markEarlierAsRead(messages: readonly ChatMessage[]) {
  const last = messages.findLastIndex(({ self, status }) => self && status === 'READ')
  return messages.map((message, index): ChatMessage => (index < last && message.self && ['SENT', 'UNREAD'].includes(message.status) ? { ...message, status: 'READ' } : message))
}

/** A message of the user's own until an answer of the server shows it. */
export interface Written extends ChatMessage {
  key: Id
  uid: string
  /** Whom it was written to, and what about: it goes there again. */
  to: string
  name?: string
  source?: string
  /** When it was written; its `time` is its place among the others. */
  writtenAt: number
  /** The newest message that the server had then. */
  after?: number
  /** It went out and no answer came: the server may have it. */
  mayHaveArrived?: boolean
}

export const isUnsent = ({ status }: ChatMessage) => status === 'SENDING' || status === 'FAILED'
/** The server has given it an id. */
export const hasServerId = ({ id, key }: Written) => id !== key

/** How far the moments of one message may lie apart: it travels, and clocks disagree. */
const MAX_TIME_DIFFERENCE_MS = 120_000

/** The server can have a message from this moment on. */
export const getEarliestServerTime = ({ writtenAt, after = writtenAt - MAX_TIME_DIFFERENCE_MS }: Written) => after

/** Whether the server has this message after all, although its answer never came. */
const isSame = ({ writtenAt, after, content }: Written, row: ChatMessage) =>
  row.self && row.content.trim() === content && (after === undefined ? Math.abs(row.time - writtenAt) < MAX_TIME_DIFFERENCE_MS : row.time >= after)

/** Messages as the server answered them, without others between them. */
export interface MessagePage {
  rows: readonly ChatMessage[]
  /** There is nothing before the first of them. */
  isStart: boolean
}

/** What an answer says about the messages that are known: its rows, with what was known beyond them. Those that were written here keep their keys. */
export function mergeMessagePage({ rows, isStart }: MessagePage, known: (id: Id) => ChatMessage | undefined, written: readonly Written[] = []) {
  const unnamed = new Set(written.filter(message => !hasServerId(message)))
  return rows.toSorted(compareMessages).map((row, index): ChatMessage => {
    const old = known(row.id)
    const distance = (message: Written) => Math.abs(message.writtenAt - row.time)
    const named = written.find(({ id }) => String(id) === String(row.id))
    const [copy] = named ? [named] : old ? [] : [...unnamed].filter(message => isSame(message, row)).sort((a, b) => distance(a) - distance(b))
    if (copy) unnamed.delete(copy)
    const isCut = index === 0 && !isStart && (!old || old.gap === true || old.local === true)
    const translated = row.translated ?? (old?.language === row.language ? old?.translated : undefined)
    return { ...row, key: (old ?? copy)?.key, nickname: row.nickname || old?.nickname, avatar: row.avatar || old?.avatar, translated, gap: isCut || undefined }
  })
}

/** Without what lies beyond a gap, of messages in order. */
export const dropBeforeGap = (messages: readonly ChatMessage[]) =>
  messages.slice(
    Math.max(
      0,
      messages.findLastIndex(({ gap }) => gap),
    ),
  )
