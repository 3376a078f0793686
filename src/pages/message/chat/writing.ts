import { t } from '@/locale/translator'
import type { Chat } from '@/services/chat/chatMessages'
import { deliver, endOf } from '@/services/chat/delivery'
import type { ChatMessage } from '@/services/chat/messages'
import { useAppStore } from '@/store/app'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { serverNow } from '@/utils/server/clock'
import type { Id } from '@/utils/server/read'

/** The same words again so soon are a second tap. */
const DOUBLE_TAP = 1000

/** The messages on view, as far as writing has to do with them. */
interface Shown {
  all: () => readonly ChatMessage[]
  find: (id: Id) => ChatMessage | undefined
  show: (added: readonly ChatMessage[], gone?: readonly ChatMessage[]) => void
  /** Asks the server for what is new. */
  renew: () => Promise<unknown>
  /** The newest message that the server had, by its clock. */
  newest: () => number | undefined
}

/** The user's own messages: written, on their way, failed and sent again. */
export function useWriting(chat: Chat, source: string, { all, find, show, renew, newest }: Shown) {
  const { userInfo } = useAppStore()
  const { isOnView } = usePage()

  /** Follows a message that is on its way, whether it was sent from here or before the chat was opened. */
  async function follow(message: ChatMessage) {
    const ended = await endOf(message)
    if (!ended) return
    if (find(message.id)) show([ended], [message])
    // the server may have answered meanwhile, or may have a message although its answer was lost
    await renew().catch(() => {})
    return find(ended.id)
  }

  function post(message: ChatMessage) {
    // after all that is here, whatever the phone's clock says
    const time = Math.max(serverNow(), (all().at(-1)?.time ?? 0) + 1)
    const sending: ChatMessage = { ...message, time, after: newest(), status: 'SENDING' }
    show([sending])
    void deliver(chat, sending, source)
    return follow(sending)
  }

  function write(content: string, prefix = '') {
    const id = `${prefix}${Date.now()}_${Math.random().toString(36).slice(2, 11)}`
    return post({ id, key: id, self: true, senderId: chat.uid, nickname: userInfo.nickname, avatar: userInfo.avatar, content, time: 0, status: 'SENDING', local: 'unnamed' })
  }

  let last = { content: '', at: -DOUBLE_TAP }

  /** Whether the text is on its way, and may leave the input. */
  function send(text: string) {
    const content = text.trim()
    const at = performance.now()
    if (!content || !chat.userId || (content === last.content && at - last.at < DOUBLE_TAP)) return false
    last = { content, at }
    void write(content).then(ended => ended?.status === 'FAILED' && isOnView.value && showToast(t('chat.sendFailToast')))
    return true
  }

  /** Unless it is what the user has said last: opening the chat again does not say it again. */
  function sendAutoMessage(text: string) {
    const content = text.trim()
    if (content && chat.userId && all().findLast(({ self }) => self)?.content !== content) void write(content, 'temp_')
  }

  async function retry(message: ChatMessage) {
    if (find(message.id)?.status !== 'FAILED') return
    show([{ ...message, status: 'SENDING' }])
    // it must not be there twice when only its answer was lost
    await renew().catch(() => {})
    const still = find(message.id)
    if (still) await post(still)
  }

  return { follow, send, sendAutoMessage, retry }
}
