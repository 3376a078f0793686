import type { MessageSource } from '@/api/message'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'
import { getSessionMessages, type Chat } from './chatMessages'
import { updateSessionDetail } from './chatSessions'
import { sendText } from './delivery'
import { compareMessages } from './messages'
import { loadOutbox, getOutgoingMessagesOfChat } from './outbox'
import { SUPPORT_CONTACT_ID } from './support'

interface ChatContact {
  userId: Id
  name: string
  avatar?: string
  source?: MessageSource
}

const createChat = ({ userId, name, source }: ChatContact): Chat => ({
  uid: String(useAppStore().uid),
  sessionId: '0',
  userId: String(userId),
  name,
  source,
})

function sendFirstMessage(contact: ChatContact, text: string) {
  const { name, avatar, source } = contact
  void updateSessionDetail(createChat(contact), { nickname: name, avatar, source })
  void sendText(createChat(contact), text)
}

/** Sends a message to a person and opens the chat with them. */
function sendAndOpenChat(contact: ChatContact, text: string) {
  sendFirstMessage(contact, text)
  openPage('/pages/message/chat', contact)
}

/** Sends a message to support and opens the chat. The server assigns an agent. */
export const sendToSupport = (text: string, source?: MessageSource) =>
  sendAndOpenChat({ userId: SUPPORT_CONTACT_ID, name: t('orderDetail.customerService'), source }, text)

/**
 * Opens the chat with a person and sends a message in the user's name, unless it is already their last one in this
 * chat.
 */
export async function openChatWithMessage(contact: ChatContact, text: string) {
  openPage('/pages/message/chat', contact)
  const chat = createChat(contact)
  const [storedMessages] = await Promise.all([getSessionMessages(chat), loadOutbox(chat.uid)])
  const lastOwnMessage = [...storedMessages, ...getOutgoingMessagesOfChat(chat)]
    .sort(compareMessages)
    .findLast(({ self }) => self)
  if (lastOwnMessage?.content !== text) sendFirstMessage(contact, text)
}
