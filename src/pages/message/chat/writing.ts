import { t } from '@/locale/translator'
import type { Chat } from '@/services/chat/chatMessages'
import { deliverMessage, sendText } from '@/services/chat/delivery'
import type { ChatMessage, Written } from '@/services/chat/messages'
import { findOutgoing } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'

/** The same words again so soon are a second tap. */
const DOUBLE_TAP = 1000

/** The messages on view, as far as writing has to do with them. */
interface Shown {
  last: () => ChatMessage | undefined
  /** The newest message that the server had, by its clock. */
  newest: () => number | undefined
  /** Asks the server for what is new. */
  renew: () => Promise<unknown>
}

/** What the user writes in an open chat, and sends again where it failed. */
export function useWriting(chat: Chat, { last, newest, renew }: Shown) {
  const { isVisible: isVisible } = usePage()
  let former = { content: '', at: -DOUBLE_TAP }

  /** After all that is here, whatever the phone's clock says. */
  const place = () => ({ time: Math.max(getServerTime(), (last()?.time ?? 0) + 1) })

  async function follow(sending: Promise<Written>) {
    const { status } = await sending
    // the other may have written meanwhile
    renew().catch(() => {})
    return status
  }

  /** Whether the text is on its way, and may leave the input. */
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
