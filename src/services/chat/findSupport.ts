import type { ConversationRow } from '@/api/message'
import { askMessages } from './answers'
import { addMessages, getSessionMessages, joinSupport, PAGE } from './chatMessages'
import { writtenIn } from './outbox'
import { personOf, SUPPORT } from './support'

/** Looks among the server's conversations for the one that the user began by writing to the support. */
export async function findSupport(uid: string, rows: readonly ConversationRow[]) {
  const chat = { uid, userId: SUPPORT }
  const last = (await getSessionMessages(chat)).at(-1)
  if (!last && !writtenIn(chat).length) return
  const others = rows.flatMap(({ userId, messageId, content, time, createTime = 0 }) =>
    userId === undefined || personOf(userId) === SUPPORT ? [] : { userId: String(userId), newest: { messageId, content, time: time ?? createTime } },
  )
  const join = async () => {
    for (const { userId, newest } of others) if (await joinSupport({ uid, userId }, newest)) return true
    return false
  }
  if ((await join()) || !others.some(({ newest }) => newest.time > (last?.time ?? 0))) return
  // somebody may have answered since the chat was open
  await addMessages(chat, await askMessages(chat, { pageSize: PAGE }, { quiet: true }))
  await join()
}
