import type { MessageSource } from '@/api/message'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'
import { getSessionMessages, type Chat } from './chatMessages'
import { updateSessionDetail } from './chatSessions'
import { sendText } from './delivery'
import { compareMessages } from './messages'
import { loadOutbox, getOutgoingOfChat } from './outbox'
import { SUPPORT_CONTACT_ID } from './support'

interface Person {
  userId: Id
  name: string
  avatar?: string
  source?: MessageSource
}

const createChat = ({ userId, name, source }: Person): Chat => ({ uid: String(useAppStore().uid), sessionId: '0', userId: String(userId), name, source })

function sendFirstMessage(person: Person, text: string) {
  const { name, avatar, source } = person
  void updateSessionDetail(createChat(person), { nickname: name, avatar, source })
  void sendText(createChat(person), text)
}

/** Sends a message and opens the chat. */
function sendAndOpenChat(person: Person, text: string) {
  sendFirstMessage(person, text)
  openPage('/pages/message/chat', person)
}

/** Sends a message to support. The server assigns an agent. */
export const sendToSupport = (text: string, source?: MessageSource) => sendAndOpenChat({ userId: SUPPORT_CONTACT_ID, name: t('orderDetail.customerService'), source }, text)

/** Opens a chat and sends an automatic message, unless it is already the user's last message there. */
export async function openChatWithMessage(person: Person, text: string) {
  openPage('/pages/message/chat', person)
  const chat = createChat(person)
  const [stored] = await Promise.all([getSessionMessages(chat), loadOutbox(chat.uid)])
  const last = [...stored, ...getOutgoingOfChat(chat)].sort(compareMessages).findLast(({ self }) => self)
  if (last?.content !== text) sendFirstMessage(person, text)
}
