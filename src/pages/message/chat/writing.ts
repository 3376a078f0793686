import { t } from '@/locale/translator'
import type { Chat } from '@/services/chat/chatMessages'
import { deliverMessage, sendText } from '@/services/chat/delivery'
import type { ChatMessage, Written } from '@/services/chat/messages'
import { findOutgoing } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'

/** The same text within this time is a double tap, in milliseconds. */
const DOUBLE_TAP = 1000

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
  const { isVisible: isVisible } = usePage()
  let former = { content: '', at: -DOUBLE_TAP }

  /** Places the message after all others, even if the device clock is wrong. */
  const place = () => ({ time: Math.max(getServerTime(), (last()?.time ?? 0) + 1) })

  async function follow(sending: Promise<Written>) {
    const { status } = await sending
    // the other user may have sent something in the meantime
    renew().catch(() => {})
    return status
  }

  /** Returns whether the text is being sent, so that the input can be cleared. */
  function send(text: string) {
    const content = text.trim()
    const at = performance.now()
    if (!content || !chat.userId || (content === former.content && at - former.at < DOUBLE_TAP)) return false
    former = { content, at }
    void follow(sendText(chat, content, { ...place(), after: newest() })).then(status => status === 'FAILED' && isVisible.value && showToast(t('chat.sendFailToast')))
    return true
  }

  function retry(message: ChatMessage) {
    const own = message.key === undefined ? undefined : findOutgoing(message.key)
    if (own?.status === 'FAILED') void follow(deliverMessage({ ...own, ...place() }))
    else if (!own) void follow(sendText(chat, message.content, place()))
  }

  return { send, retry }
}
