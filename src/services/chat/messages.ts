import type { MessageRow, MessageStatus } from '@/api/message'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'

/** A message as displayed and stored. */
export interface ChatMessage {
  id: Id
  /** The original id of a message written on this phone. Used as rendering key, because `id` changes when the server assigns one. */
  key?: Id
  /** Whether the user wrote it. */
  self: boolean
  senderId?: Id
  nickname?: string
  avatar?: string
  content: string
  translated?: string
  /** The language of `translated`. */
  language?: string
  time: number
  status: MessageStatus
  /** Sent from this phone and not yet loaded from the server. */
  local?: true
  /** Whether the messages before this one are missing on this phone. */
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

/** Marks own messages before the last read one as read too: the server's response may contain only the newest. */
export function markEarlierAsRead(messages: readonly ChatMessage[]) {
  const last = messages.findLastIndex(({ self, status }) => self && status === 'READ')
  return messages.map((message, index): ChatMessage => (index < last && message.self && ['SENT', 'UNREAD'].includes(message.status) ? { ...message, status: 'READ' } : message))
}

/** A message written on this phone. */
export interface Written extends ChatMessage {
  key: Id
  uid: string
  /** Recipient, also used for resending. */
  to: string
  name?: string
  source?: string
  /** When it was written. `time` determines its position in the chat instead. */
  writtenAt: number
  /** Time of the newest message from the server when this one was written. */
  after?: number
  /** Whether it was sent but the response was lost, so that the server may have it. */
  mayHaveArrived?: boolean
}

export const isUnsent = ({ status }: ChatMessage) => status === 'SENDING' || status === 'FAILED'
/** Whether the server has assigned an id. */
export const hasServerId = ({ id, key }: Written) => id !== key

/** Maximum difference between the phone's and the server's time of the same message. */
const MAX_TIME_DIFFERENCE_MS = 120_000

/** Returns the earliest time that the message can have on the server. */
export const getEarliestServerTime = ({ writtenAt, after = writtenAt - MAX_TIME_DIFFERENCE_MS }: Written) => after

/** Whether a row from the server is this message, whose response was lost. */
const isSame = ({ writtenAt, after, content }: Written, row: ChatMessage) =>
  row.self && row.content.trim() === content && (after === undefined ? Math.abs(row.time - writtenAt) < MAX_TIME_DIFFERENCE_MS : row.time >= after)

/** Consecutive messages from the server. */
export interface MessagePage {
  rows: readonly ChatMessage[]
  /** Whether the first row is the first message of the conversation. */
  isStart: boolean
}

/** Completes the server's rows with data that is only known on this phone. Messages written here keep their keys. */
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

/** Drops all messages before the last gap. Expects messages in order. */
export const dropBeforeGap = (messages: readonly ChatMessage[]) =>
  messages.slice(
    Math.max(
      0,
      messages.findLastIndex(({ gap }) => gap),
    ),
  )
