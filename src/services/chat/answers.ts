import { getMessageDetailList } from '@/api/message'
import { translator } from '@/locale/translator'
import { isSignedIn } from '@/store/app'
import { anotherUser } from '@/utils/server/failure'
import type { Id } from '@/utils/server/read'
import type { Place } from './chatMessages'
import { fromRow, type Answer } from './messages'

interface Question {
  /** Those before this message; the newest unless given. */
  lastMessageId?: Id
  pageSize: number
}

/** Asks for messages of a conversation, translated for whoever reads now. */
export async function askMessages({ uid, userId }: Place, question: Question, call?: { signal?: AbortSignal; quiet?: boolean }): Promise<Answer> {
  const language = translator.locale
  const { data } = await getMessageDetailList({ userId, ...question }, call)
  // neither the next user's messages nor those of somebody who has left this phone are to be kept
  if (!isSignedIn(uid)) throw anotherUser()
  // an answer without a list says nothing about what there is
  const { list, sent = question.pageSize } = data
  return { rows: list.map(row => fromRow(row, uid, language)), isStart: sent < question.pageSize }
}
