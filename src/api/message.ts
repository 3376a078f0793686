import {
  id,
  number,
  oneOf,
  page,
  record,
  text,
  utcMilliseconds,
  type Id,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend, type CallOptions } from '@/utils/server/backend'
import { getServerTime } from '@/utils/server/clock'

/** The subject of a conversation. `getMessageList` can filter by the first three; "ALL" is only a filter. */
export type MessageSource = 'ALL' | 'TRADE' | 'SYSTEM' | 'TRAVEL_PRODUCT' | 'USER_FEEDBACK'

const DAY_MS = 86_400_000

/** Ignores times that are more than a day in the future: all later messages would count as read. */
const timeSchema: Schema<number> = value => {
  const time = utcMilliseconds(value)
  return time !== undefined && time < getServerTime() + DAY_MS ? time : undefined
}

/**
 * A conversation in a list. `userId`, `nickname` and `avatar` are the other person's; `messageId`, `content` and the
 * time are those of the newest message.
 */
const conversationSchema = record(
  { id },
  {
    userId: id,
    nickname: text,
    avatar: text,
    source: text,
    messageId: id,
    content: text,
    time: timeSchema,
    createTime: timeSchema,
    unread: number,
  },
)
export type ConversationRow = Infer<typeof conversationSchema>

const messageStatusSchema = oneOf('SENDING', 'SENT', 'UNREAD', 'READ', 'FAILED')
export type MessageStatus = Infer<typeof messageStatusSchema>

/** One message. `userId` is its author, `translated` the server's translation for the recipient. */
const messageSchema = record(
  { id },
  {
    userId: id,
    nickname: text,
    avatar: text,
    content: text,
    translated: text,
    time: timeSchema,
    createTime: timeSchema,
    status: messageStatusSchema,
  },
)
export type MessageRow = Infer<typeof messageSchema>

/** Returns the signed-in user's conversations, not single messages. */
export const getMessageList = (
  source: MessageSource,
  {
    messageId = 0,
    page: pageNumber = 1,
    size = 20,
    ...options
  }: { messageId?: Id; page?: number; size?: number } & CallOptions = {},
) =>
  backend.get(
    'message/list',
    { source, messageId, page: pageNumber, size },
    { ...options, schema: page(conversationSchema) },
  )

/**
 * Returns the newest messages of the conversation with the user `userId`, or those before the message `lastMessageId`.
 */
export const getMessageDetailList = (
  {
    userId,
    lastMessageId = 0,
    pageSize = 20,
    direction = 'backward',
  }: { userId: Id; lastMessageId?: Id; pageSize?: number; direction?: string },
  options?: CallOptions,
) =>
  backend.get(
    'message/detail/list',
    { userId, lastMessageId, pageSize, directionStr: direction },
    { ...options, schema: page(messageSchema) },
  )

/** Marks the messages with these ids as read, or with `all` every message of the conversation `sessionId`. */
export const markMessagesRead = async ({
  ids = [],
  all = false,
  sessionId,
}: {
  ids?: Id[]
  all?: boolean
  sessionId?: string
}) => {
  if (!ids.length && !all) throw new Error('请传入消息ID列表，或 all=true（可带 sessionId）')
  return backend.post(
    'message/read',
    { ...(ids.length ? { ids } : { all }), ...(sessionId && { sessionId }) },
    { isBackground: true, onLostResponse: 'repeatable' },
  )
}

const sentMessageSchema: Schema<{ id?: Id; status?: MessageStatus }> = value =>
  record({}, { id, status: messageStatusSchema })(value) ?? {}

export const sendMessage = (body: { receiverId: Id; content: string; source: string; type: 'text' }) =>
  backend.post('message/send', body, { schema: sentMessageSchema, onLostResponse: 'tracked' })
