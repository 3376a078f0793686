import type { MessageSource } from '@/api/message'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'
import { getSessionMessages, type Chat } from './chatMessages'
import { updateSessionDetail } from './chatSessions'
import { say } from './delivery'
import { inOrder } from './messages'
import { loadWritten, writtenIn } from './outbox'
import { SUPPORT } from './support'

interface Person {
  userId: Id
  name: string
  avatar?: string
  source?: MessageSource
}

const chatWith = ({ userId, name, source }: Person): Chat => ({ uid: String(useAppStore().uid), sessionId: '0', userId: String(userId), name, source })

function begin(person: Person, words: string) {
  const { name, avatar, source } = person
  void updateSessionDetail(chatWith(person), { nickname: name, avatar, source })
  void say(chatWith(person), words)
}

/** Sends somebody what the user has confirmed to tell them, whether or not their chat, which opens, stays open. */
function tell(person: Person, words: string) {
  begin(person, words)
  openPage('/pages/message/chat', person)
}

/** Whoever is on duty gets it: the server finds them. */
export const tellSupport = (words: string, source?: MessageSource) => tell({ userId: SUPPORT, name: t('orderDetail.customerService'), source }, words)

/** The same for words with which the app begins a chat: they are not said again when the user has said nothing since. */
export async function greet(person: Person, words: string) {
  openPage('/pages/message/chat', person)
  const chat = chatWith(person)
  const [kept] = await Promise.all([getSessionMessages(chat), loadWritten(chat.uid)])
  const last = [...kept, ...writtenIn(chat)].sort(inOrder).findLast(({ self }) => self)
  if (last?.content !== words) begin(person, words)
}
