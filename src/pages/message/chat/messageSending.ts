import { t } from '@/locale/translator'
import type { Chat } from '@/services/chat/chatMessages'
import { deliverMessage, sendText } from '@/services/chat/delivery'
import type { ChatMessage, Written } from '@/services/chat/messages'
import { findOutgoingMessage } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'

/** The same text sent again within this time is ignored as a double tap. */
const DOUBLE_TAP_MS = 1000

interface MessageSendingOptions {
  /** Returns the last message in the list. */
  getLastMessage: () => ChatMessage | undefined
  /** Returns the time of the newest message on the server, or undefined before the first response. */
  getNewestTime: () => number | undefined
  loadNewest: () => Promise<unknown>
}

/** Sends messages in an open chat, and retries failed ones. */
export function useMessageSending(chat: Chat, { getLastMessage, getNewestTime, loadNewest }: MessageSendingOptions) {
  const { isVisible } = usePage()
  let lastSent = { content: '', at: -DOUBLE_TAP_MS }

  /** Returns a time that places a message after all others in the list, even if the device clock is wrong. */
  const getNextTime = () => ({ time: Math.max(getServerTime(), (getLastMessage()?.time ?? 0) + 1) })

  async function loadNewestAfterSending(sending: Promise<Written>) {
    const { status } = await sending
    // the other user may have sent something in the meantime
    loadNewest().catch(() => {})
    return status
  }

  /** Returns whether the text is being sent, so that the input can be cleared. */
  function send(text: string) {
    const content = text.trim()
    const at = performance.now()
    if (!content || !chat.userId || (content === lastSent.content && at - lastSent.at < DOUBLE_TAP_MS)) return false
    lastSent = { content, at }
    void loadNewestAfterSending(sendText(chat, content, { ...getNextTime(), after: getNewestTime() })).then(
      status => status === 'FAILED' && isVisible.value && showToast(t('chat.sendFailToast')),
    )
    return true
  }

  function retry(message: ChatMessage) {
    const outgoing = message.key === undefined ? undefined : findOutgoingMessage(message.key)
    if (outgoing?.status === 'FAILED') void loadNewestAfterSending(deliverMessage({ ...outgoing, ...getNextTime() }))
    else if (!outgoing) void loadNewestAfterSending(sendText(chat, message.content, getNextTime()))
  }

  return { send, retry }
}
