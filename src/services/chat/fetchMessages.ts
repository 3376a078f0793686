import { getMessageDetailList } from '@/api/message'
import { translator } from '@/locale/translator'
import { isCurrentUser } from '@/store/app'
import { createUserChangedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import type { ChatKey } from './chatMessages'
import { toChatMessage, type MessagePage } from './messages'

interface MessageQuery {
  /** Loads the messages before this one, or the newest if omitted. */
  lastMessageId?: Id
  pageSize: number
}

/** Loads a page of messages, translated into the current language. */
export async function fetchMessages({ uid, userId }: ChatKey, query: MessageQuery, call?: { signal?: AbortSignal; quiet?: boolean }): Promise<MessagePage> {
  const language = translator.locale
  const { data } = await getMessageDetailList({ userId, ...query }, call)
  // another user may have signed in during the request
  if (!isCurrentUser(uid)) throw createUserChangedError()
  // without a count, assume a full page, so that this is not taken for the start of the conversation
  const { list, receivedCount = query.pageSize } = data
  return { rows: list.map(row => toChatMessage(row, uid, language)), isStart: receivedCount < query.pageSize }
}
