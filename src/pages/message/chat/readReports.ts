import { markMessagesRead } from '@/api/message'
import { updateMessages, type Chat } from '@/services/chat/chatMessages'
import { findSessionId } from '@/services/chat/chatSessions'
import type { ChatMessage } from '@/services/chat/messages'
import { onPageHide } from '@/utils/screen/page'
import type { Id } from '@/utils/server/read'

/** Read reports are sent for this many messages at once, or after this many milliseconds. */
const REPORT_BATCH_SIZE = 5
const REPORT_INTERVAL_MS = 2000

/** Reports the messages that the user has seen to the server; the rest is sent when the user leaves. */
export function useReadReports(chat: Chat, onReported: (ids: readonly Id[]) => void) {
  const seen = new Set<Id>()
  let lastReportTime = -REPORT_INTERVAL_MS

  async function send() {
    const ids = [...seen]
    if (!ids.length) return
    const now = performance.now()
    try {
      await markMessagesRead({ ids, sessionId: await findSessionId(chat) })
    } catch (error) {
      // they are included in the next report
      return console.warn('[Chat] Not reported as read:', error)
    }
    lastReportTime = now
    for (const id of ids) seen.delete(id)
    onReported(ids)
    void updateMessages(chat, ids, { status: 'READ' })
  }
  onPageHide(() => void send())

  return (messages: readonly ChatMessage[]) => {
    for (const { id, self, status } of messages) if (!self && status === 'UNREAD') seen.add(id)
    if (seen.size >= REPORT_BATCH_SIZE || performance.now() - lastReportTime >= REPORT_INTERVAL_MS) void send()
  }
}
