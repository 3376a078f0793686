import { getMessageDetailList } from '@/api/message'
import { translator } from '@/locale/translator'
import { isCurrentUser } from '@/store/app'
import type { CallOptions } from '@/utils/server/backend'
import { createUserChangedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import type { ChatParticipants } from './chatMessages'
import { toChatMessages, type MessagePage } from './messages'

interface MessageQuery {
  /** Loads the messages before this one, or the newest if omitted. */
  lastMessageId?: Id
  pageSize: number
}

/** Loads a page of messages from the server, which translates them into the app's language. */
export async function fetchMessages({ uid, userId }: ChatParticipants, query: MessageQuery, options?: CallOptions): Promise<MessagePage> {
  const language = translator.locale
  const { data } = await getMessageDetailList({ userId, ...query }, options)
  // another user may have signed in during the request
  if (!isCurrentUser(uid)) throw createUserChangedError()
  // without a count, assume a full page: a short one would mean that the conversation has no older messages
  const { list, receivedCount = query.pageSize } = data
  return { rows: toChatMessages(list, uid, language), isStart: receivedCount < query.pageSize }
}
