import { getMessageDetailList, type MessageRow } from '@/api/message'
import { translator } from '@/locale/translator'
import { isCurrentUser } from '@/store/app'
import type { CallOptions } from '@/utils/server/backend'
import { createUserChangedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import type { ChatParticipants } from './chatMessages'
import { toChatMessage, type MessagePage } from './messages'

interface MessageQuery {
  /** Loads the messages before this one, or the newest if omitted. */
  lastMessageId?: Id
  pageSize: number
}

/** Gives a message without a valid time that of the one before it, so that it stays in its place. */
function fillMissingTimes(rows: readonly MessageRow[]) {
  const getTime = ({ time, createTime }: MessageRow) => time ?? createTime
  const sortedRows = rows.toSorted((a, b) => (a.id < b.id ? -1 : 1))
  let previousTime = sortedRows.map(getTime).find(time => time !== undefined)
  return sortedRows.map((row): MessageRow => {
    previousTime = getTime(row) ?? previousTime
    return { ...row, time: previousTime }
  })
}

/** Loads a page of messages from the server, which translates them into the app's language. */
export async function fetchMessages(
  { uid, userId }: ChatParticipants,
  query: MessageQuery,
  options?: CallOptions,
): Promise<MessagePage> {
  const language = translator.locale
  const { data } = await getMessageDetailList({ userId, ...query }, options)
  // another user may have signed in during the request
  if (!isCurrentUser(uid)) throw createUserChangedError()
  // without a count, assume a full page: a short one would mean that the conversation has no older messages
  const { list, receivedCount = query.pageSize } = data
  return {
    rows: fillMissingTimes(list).map(row => toChatMessage(row, uid, language)),
    isStart: receivedCount < query.pageSize,
  }
}
