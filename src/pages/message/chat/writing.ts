import { t } from '@/locale/translator'
import type { Chat } from '@/services/chat/chatMessages'
import { deliverMessage, sendText } from '@/services/chat/delivery'
import type { ChatMessage, Written } from '@/services/chat/messages'
import { findOutgoing } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'

/** The same text within this time is a double tap, in milliseconds. */
const DOUBLE_TAP_MS = 1000

/** Access to the displayed messages. */
interface Shown {
  last: () => ChatMessage | undefined
  /** Server time of the newest message received. */
  newest: () => number | undefined
  /** Fetches new messages. */
  renew: () => Promise<unknown>
}

/** Sends messages in an open chat, and retries failed ones. */
export function useWriting(chat: Chat, { last, newest, renew }: Shown) {
  const { isVisible } = usePage()
  let lastSent = { content: '', at: -DOUBLE_TAP_MS }

  /** Places the message after all others, even if the device clock is wrong. */
  const getNextTime = () => ({ time: Math.max(getServerTime(), (last()?.time ?? 0) + 1) })

  async function renewAfterSending(sending: Promise<Written>) {
    const { status } = await sending
    // the other user may have sent something in the meantime
    renew().catch(() => {})
    return status
  }

  /** Returns whether the text is being sent, so that the input can be cleared. */
  function send(text: string) {
    const content = text.trim()
    const at = performance.now()
    if (!content || !chat.userId || (content === lastSent.content && at - lastSent.at < DOUBLE_TAP_MS)) return false
    lastSent = { content, at }
    void renewAfterSending(sendText(chat, content, { ...getNextTime(), after: newest() })).then(
      status => status === 'FAILED' && isVisible.value && showToast(t('chat.sendFailToast')),
    )
    return true
  }

  function retry(message: ChatMessage) {
    const outgoing = message.key === undefined ? undefined : findOutgoing(message.key)
    if (outgoing?.status === 'FAILED') void renewAfterSending(deliverMessage({ ...outgoing, ...getNextTime() }))
    else if (!outgoing) void renewAfterSending(sendText(chat, message.content, getNextTime()))
  }

  return { send, retry }
}
