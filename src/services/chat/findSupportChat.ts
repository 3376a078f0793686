import type { ConversationRow } from '@/api/message'
import { fetchMessages } from './fetchMessages'
import { addMessages, getSessionMessages, mergeIntoSupportChat, MESSAGES_PER_PAGE } from './chatMessages'
import { getOutgoingMessagesOfChat } from './outbox'
import { getContactId, SUPPORT_CONTACT_ID } from './support'

/**
 * After the user has written to support, the server lists the conversation under the id of an agent. Finds that
 * conversation and merges it into the support chat.
 */
export async function mergeSupportConversation(uid: string, rows: readonly ConversationRow[]) {
  const chat = { uid, userId: SUPPORT_CONTACT_ID }
  const lastMessage = (await getSessionMessages(chat)).at(-1)
  if (!lastMessage && !getOutgoingMessagesOfChat(chat).length) return
  const otherChats = rows.flatMap(({ userId, source, messageId, content, time, createTime = 0 }) =>
    // never a trader, even if the server has once returned their messages for the support chat
    userId === undefined || source === 'TRADE' || getContactId(userId) === SUPPORT_CONTACT_ID
      ? []
      : { userId: String(userId), newest: { messageId, content, time: time ?? createTime } },
  )
  const mergeSupportChat = async () => {
    for (const { userId, newest } of otherChats) if (await mergeIntoSupportChat({ uid, userId }, newest)) return true
    return false
  }
  if ((await mergeSupportChat()) || !otherChats.some(({ newest }) => newest.time > (lastMessage?.time ?? 0))) return
  // support may have replied since the chat was last open
  await addMessages(chat, await fetchMessages(chat, { pageSize: MESSAGES_PER_PAGE }, { isBackground: true }))
  await mergeSupportChat()
}
