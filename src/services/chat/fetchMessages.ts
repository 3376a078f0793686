import { getMessageDetailList } from '@/api/message'
import { translator } from '@/locale/translator'
import { isCurrentUser } from '@/store/app'
import { createUserChangedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import type { ChatKey } from './chatMessages'
import { toChatMessage, type MessagePage } from './messages'

interface Question {
  /** Those before this message; the newest unless given. */
  lastMessageId?: Id
  pageSize: number
}

/** Asks for messages of a conversation, translated for whoever reads now. */
export async function fetchMessages({ uid, userId }: ChatKey, query: Question, call?: { signal?: AbortSignal; quiet?: boolean }): Promise<MessagePage> {
  const language = translator.locale
  const { data } = await getMessageDetailList({ userId, ...query }, call)
  // neither the next user's messages nor those of somebody who has left this phone are to be kept
  if (!isCurrentUser(uid)) throw createUserChangedError()
  // an answer without a list says nothing about what there is
  const { list, receivedCount: receivedCount = query.pageSize } = data
  return { rows: list.map(row => toChatMessage(row, uid, language)), isStart: receivedCount < query.pageSize }
}
