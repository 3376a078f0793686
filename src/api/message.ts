import { id, number, oneOf, page, record, text, utcMilliseconds, type Id, type Read, type Reader } from '@/utils/server/read'
import { backend, type RequestOptions } from '@/utils/server/backend'

/** The subject of a conversation. Lists can be filtered by the first three. */
export type MessageSource = 'ALL' | 'TRADE' | 'SYSTEM' | 'TRAVEL_PRODUCT' | 'USER_FEEDBACK'

/** `messageId` is the id of the newest message. */
const conversation = record(
  { id },
  { userId: id, nickname: text, avatar: text, source: text, messageId: id, content: text, time: utcMilliseconds, createTime: utcMilliseconds, unread: number },
)
export type ConversationRow = Read<typeof conversation>

const status = oneOf('SENDING', 'SENT', 'UNREAD', 'READ', 'FAILED')
export type MessageStatus = Read<typeof status>

/** `userId` is the author; `translated` is the server's translation for the recipient. */
const message = record({ id }, { userId: id, nickname: text, avatar: text, content: text, translated: text, time: utcMilliseconds, createTime: utcMilliseconds, status })
export type MessageRow = Read<typeof message>

type Call = Pick<RequestOptions, 'signal' | 'isBackground'>

export const getMessageList = (source: MessageSource, { messageId = 0, page: number = 1, size = 20, ...call }: { messageId?: Id; page?: number; size?: number } & Call = {}) =>
  backend.get('message/list', { source, messageId, page: number, size }, { ...call, read: page(conversation) })

/** Returns the newest messages of a conversation, or those before a given message. */
export const getMessageDetailList = (
  { userId, lastMessageId = 0, pageSize = 20, direction = 'backward' }: { userId: Id; lastMessageId?: Id; pageSize?: number; direction?: string },
  call?: Call,
) => backend.get('message/detail/list', { userId, lastMessageId, pageSize, directionStr: direction }, { ...call, read: page(message) })

/** Marks some messages, or all messages of a conversation, as read. */
export const markMessagesRead = async ({ ids = [], all = false, sessionId }: { ids?: Id[]; all?: boolean; sessionId?: string }) => {
  if (!ids.length && !all) throw new Error('请传入消息ID列表，或 all=true（可带 sessionId）')
  return backend.post('message/read', { ...(ids.length ? { ids } : { all }), ...(sessionId && { sessionId }) }, { isBackground: true, onLostResponse: 'repeatable' })
}

const sent: Reader<{ id?: Id; status?: MessageStatus }> = value => record({}, { id, status })(value) ?? {}

export const sendMessage = (body: { receiverId: Id; content: string; source: string; type: 'text' }) =>
  backend.post('message/send', body, { read: sent, onLostResponse: 'tracked' })
