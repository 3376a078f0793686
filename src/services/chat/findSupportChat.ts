import type { ConversationRow } from '@/api/message'
import { fetchMessages } from './fetchMessages'
import { addMessages, getSessionMessages, mergeIntoSupportChat, MESSAGES_PER_PAGE } from './chatMessages'
import { getOutgoingOfChat } from './outbox'
import { getContactId, SUPPORT_CONTACT_ID } from './support'

/** Finds the conversation that the user started by writing to support, which the server lists under an agent's id. */
export async function findSupportChat(uid: string, rows: readonly ConversationRow[]) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  const last = (await getSessionMessages(chat)).at(-1)
  if (!last && !getOutgoingOfChat(chat).length) return
  const others = rows.flatMap(({ userId, messageId, content, time, createTime = 0 }) =>
    userId === undefined || getContactId(userId) === SUPPORT_CONTACT_ID ? [] : { userId: String(userId), newest: { messageId, content, time: time ?? createTime } },
  )
  const mergeSupportChat = async () => {
    for (const { userId, newest } of others) if (await mergeIntoSupportChat({ uid, userId }, newest)) return true
    return false
  }
  if ((await mergeSupportChat()) || !others.some(({ newest }) => newest.time > (last?.time ?? 0))) return
  // support may have replied since the chat was last open
  await addMessages(chat, await fetchMessages(chat, { pageSize: MESSAGES_PER_PAGE }, { quiet: true }))
  await mergeSupportChat()
}
