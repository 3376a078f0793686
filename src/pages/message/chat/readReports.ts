import { markMessagesRead } from '@/api/message'
import { updateMessages, type Chat } from '@/services/chat/chatMessages'
import { findSessionId } from '@/services/chat/chatSessions'
import type { ChatMessage } from '@/services/chat/messages'
import { onPageHide } from '@/utils/screen/page'
import type { Id } from '@/utils/server/read'

/** Read reports are sent for this many messages at once, or after this many milliseconds. */
const SEVERAL = 5
const A_WHILE = 2000

/** Reports the messages that the user has seen to the server; the rest is sent when the user leaves. */
export function useReadReports(chat: Chat, reported: (ids: readonly Id[]) => void) {
  const seen = new Set<Id>()
  let last = -A_WHILE

  async function send() {
    const ids = [...seen]
    if (!ids.length) return
    const now = performance.now()
    try {
      await markMessagesRead({ ids, sessionId: await findSessionId(chat) })
    } catch (failure) {
      // they are included in the next report
      return console.warn('[Chat] Not reported as read:', failure)
    }
    last = now
    for (const id of ids) seen.delete(id)
    reported(ids)
    void updateMessages(chat, ids, { status: 'READ' })
  }
  onPageHide(() => void send())

  return (messages: readonly ChatMessage[]) => {
    for (const { id, self, status } of messages) if (!self && status === 'UNREAD') seen.add(id)
    if (seen.size >= SEVERAL || performance.now() - last >= A_WHILE) void send()
  }
}
