import { markMessagesRead } from '@/api/message'
import { updateMessages, type Chat } from '@/services/chat/chatMessages'
import { findSessionId } from '@/services/chat/chatSessions'
import type { ChatMessage } from '@/services/chat/messages'
import { onPageHide } from '@/utils/screen/page'
import type { Id } from '@/utils/server/read'

/**
 * When messages are displayed, read receipts are sent if this many are waiting, or if the last ones were sent this long
 * ago.
 */
const RECEIPT_BATCH_SIZE = 5
const RECEIPT_INTERVAL_MS = 2000

/**
 * Tells the server which messages the user has read. Returns a function to call with the displayed messages; their
 * receipts are sent in batches, and the last ones when the user leaves the page.
 */
export function useReadReceipts(chat: Chat, onSent: (ids: readonly Id[]) => void) {
  const pendingIds = new Set<Id>()
  let lastReportTime = -RECEIPT_INTERVAL_MS

  async function sendPending() {
    const ids = [...pendingIds]
    if (!ids.length) return
    const now = performance.now()
    try {
      await markMessagesRead({ ids, sessionId: await findSessionId(chat) })
    } catch (error) {
      // the ids stay pending and are sent with the next batch
      return console.warn('[Chat] Not reported as read:', error)
    }
    lastReportTime = now
    for (const id of ids) pendingIds.delete(id)
    onSent(ids)
    void updateMessages(chat, ids, { status: 'READ' })
  }
  onPageHide(() => void sendPending())

  return (messages: readonly ChatMessage[]) => {
    for (const { id, self, status } of messages) if (!self && status === 'UNREAD') pendingIds.add(id)
    if (pendingIds.size >= RECEIPT_BATCH_SIZE || performance.now() - lastReportTime >= RECEIPT_INTERVAL_MS)
      void sendPending()
  }
}
