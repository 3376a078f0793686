import type { MessageRow, MessageStatus } from '@/api/message'
import { getServerTime } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'

/** A chat message as screens show it and as it is stored on this phone. */
export interface ChatMessage {
  id: Id
  /**
   * The original id of a message written on this phone. Used as rendering key, because `id` changes when the server
   * assigns one.
   */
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

/** Sorts messages from old to new. */
export const compareMessages = (a: ChatMessage, b: ChatMessage) => a.time - b.time || (a.id < b.id ? -1 : 1)

/** Converts a message from the server. `uid` is the signed-in user, `language` the language of `translated`. */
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

/**
 * If the other person has read a message, marks all earlier ones as read too: the server may update only the newest.
 */
export function markEarlierAsRead(messages: readonly ChatMessage[]) {
  const lastReadIndex = messages.findLastIndex(({ self, status }) => self && status === 'READ')
  return messages.map((message, index): ChatMessage =>
    index < lastReadIndex && message.self && ['SENT', 'UNREAD'].includes(message.status)
      ? { ...message, status: 'READ' }
      : message,
  )
}

/** A message that was written on this phone since the app was started, or has not arrived yet. */
export interface Written extends ChatMessage {
  /** Identifies the message on this phone. Until it has arrived, `id` has the same value. */
  key: Id
  uid: string
  /** Recipient, also used for resending. */
  to: string
  name?: string
  source?: string
  /** When the user has written it. `time` can differ, because it determines the position in the chat. */
  writtenAt: number
  /** The time of the newest message from the server when the user has written this one. */
  after?: number
  /** Whether it was sent but the response was lost, so that the server may have it. */
  mayHaveArrived?: boolean
}

/** Whether the message is being sent, or could not be sent. */
export const isUnsent = ({ status }: ChatMessage) => status === 'SENDING' || status === 'FAILED'
/** Whether the message has arrived on the server, which has then assigned an id. */
export const hasServerId = ({ id, key }: Written) => id !== key

/** How much the time of a message on the server may differ from the one on this phone. */
const MAX_TIME_DIFFERENCE_MS = 120_000

/** Returns the earliest time that the message can have on the server. */
export const getEarliestServerTime = ({ writtenAt, after = writtenAt - MAX_TIME_DIFFERENCE_MS }: Written) => after

/**
 * Whether a message from the server (`row`) is the one that was written on this phone. Needed if the response with its
 * id was lost.
 */
const isSameMessage = ({ writtenAt, after, content }: Written, row: ChatMessage) =>
  row.self &&
  row.content.trim() === content &&
  (after === undefined ? Math.abs(row.time - writtenAt) < MAX_TIME_DIFFERENCE_MS : row.time >= after)

/** Some messages from the server, without a gap between them. */
export interface MessagePage {
  rows: readonly ChatMessage[]
  /** Whether the conversation has no older messages. */
  isStart: boolean
}

/**
 * Adds what is only known on this phone to messages from the server. Those that were written on this phone keep their
 * `key`.
 */
export function mergeMessagePage(
  { rows, isStart }: MessagePage,
  getStoredMessage: (id: Id) => ChatMessage | undefined,
  written: readonly Written[] = [],
) {
  const withoutServerId = new Set(written.filter(message => !hasServerId(message)))
  return rows.toSorted(compareMessages).map((row, index): ChatMessage => {
    const storedMessage = getStoredMessage(row.id)
    const distance = (message: Written) => Math.abs(message.writtenAt - row.time)
    const sameId = written.find(({ id }) => String(id) === String(row.id))
    const [writtenMessage] = sameId
      ? [sameId]
      : storedMessage
        ? []
        : [...withoutServerId].filter(message => isSameMessage(message, row)).sort((a, b) => distance(a) - distance(b))
    if (writtenMessage) withoutServerId.delete(writtenMessage)
    const hasGap =
      index === 0 && !isStart && (!storedMessage || storedMessage.gap === true || storedMessage.local === true)
    const translated =
      row.translated ?? (storedMessage?.language === row.language ? storedMessage?.translated : undefined)
    return {
      ...row,
      key: (storedMessage ?? writtenMessage)?.key,
      nickname: row.nickname || storedMessage?.nickname,
      avatar: row.avatar || storedMessage?.avatar,
      translated,
      gap: hasGap || undefined,
    }
  })
}

/** Removes all messages before the last gap. Expects messages sorted from old to new. */
export const removeMessagesBeforeGap = (messages: readonly ChatMessage[]) =>
  messages.slice(
    Math.max(
      0,
      messages.findLastIndex(({ gap }) => gap),
    ),
  )
