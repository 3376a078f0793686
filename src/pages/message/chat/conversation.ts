import { onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { getMessageDetailList, markMessagesRead } from '@/api/message'
import { t } from '@/locale/translator'
import { addMessages, getSessionMessages, PAGE, type Chat } from '@/services/chat/chatMessages'
import { markSessionAsRead, updateLastMessage } from '@/services/chat/chatSessions'
import { endOf, unkeptMessages } from '@/services/chat/delivery'
import { fromRow, inOrder, joinAnswer, unbroken, withReadMarks, type ChatMessage } from '@/services/chat/messages'
import { showToast } from '@/utils/screen/dialogs'
import { wait } from '@/utils/screen/wait'
import { wasGivenUp } from '@/utils/server/failure'
import type { Id } from '@/utils/server/read'
import { useReadReports } from './readReports'
import { useWriting } from './writing'

/** Messages asked for when only a few can be new. */
const FEW = 10
/** How long the server's answer waits for a phone that does not say what it has kept. */
const PATIENCE = 1000

export type Conversation = ReturnType<typeof useConversation>

/**
 * The messages of one chat. What the phone has kept shows at once, and the server's join it.
 * @param isAtEnd the newest message is in view: only then may what is on view give way to newer ones.
 */
export function useConversation(chat: Chat, source: string, isAtEnd: () => boolean) {
  const messages = shallowRef<ChatMessage[]>([])
  const older = ref<'more' | 'loading' | 'failed' | 'ended'>('more')
  /** The server has answered, or failed to. */
  const isOpen = ref(false)
  const call = new AbortController()
  onScopeDispose(() => call.abort())

  const find = (id: Id) => messages.value.find(message => String(message.id) === String(id))

  function show(added: readonly ChatMessage[], gone: readonly ChatMessage[] = []) {
    const all = new Map(messages.value.map(message => [String(message.id), message]))
    for (const { id } of gone) all.delete(String(id))
    for (const message of added) all.set(String(message.id), message)
    messages.value = withReadMarks(unbroken([...all.values()].sort(inOrder)))
  }

  async function ask(question: { lastMessageId?: Id; pageSize: number }, quiet = true) {
    const { data } = await getMessageDetailList({ userId: chat.userId, ...question }, { signal: call.signal, quiet })
    // an answer without a list says nothing about what there is
    const { list, sent = question.pageSize } = data
    return { rows: list.map(row => fromRow(row, chat.uid)), isStart: sent < question.pageSize }
  }

  const report = useReadReports(chat, ids => show(ids.flatMap(id => find(id) ?? []).map(message => ({ ...message, status: 'READ' }))))
  /** The newest message that the server had, by its clock; nothing until it has answered. */
  let newest: number | undefined

  /** Asks for the newest messages; answers with them. */
  async function renew({ pageSize = FEW, quiet = true } = {}) {
    if (!chat.userId) return []
    const answer = await ask({ pageSize }, quiet)
    await kept
    if (answer.rows.length || answer.isStart) newest = Math.max(newest ?? 0, ...answer.rows.map(({ time }) => time))
    void addMessages(chat, answer)
    const unnamed = () => messages.value.filter(({ local }) => local === 'unnamed')
    let joined = joinAnswer(answer, find, unnamed())
    if (joined.messages[0]?.gap && messages.value.length && !isAtEnd()) {
      // whoever reads further up is not torn away from what these do not join
      await comesTrue(isAtEnd)
      joined = joinAnswer(answer, find, unnamed())
    }
    show(joined.messages, joined.replaced)
    report(joined.messages)
    return joined.messages
  }

  const { follow, ...writing } = useWriting(chat, source, { all: () => messages.value, find, show, renew, newest: () => newest })

  /** A message that the app left on its way when it ended has failed. */
  function showKept(found: readonly ChatMessage[]) {
    show(found.filter(({ id }) => !find(id)).map(message => (message.status === 'SENDING' && !endOf(message) ? { ...message, status: 'FAILED' } : message)))
    for (const message of found) void follow(message)
  }
  const kept = Promise.race([getSessionMessages(chat).then(found => showKept([...found, ...unkeptMessages(chat)])), wait(PATIENCE)])

  /** Answers with the first message that is new to the user. */
  async function open() {
    void markSessionAsRead(chat)
    try {
      const found = await renew({ pageSize: PAGE, quiet: false })
      void markMessagesRead({ all: true, sessionId: chat.sessionId }).catch(failure => console.warn('[Chat] Not marked as read:', failure))
      return found.find(({ self, status }) => !self && status === 'UNREAD')
    } catch (failure) {
      if (!wasGivenUp(failure)) showToast(t('chat.loadFailToast'))
      return undefined
    } finally {
      isOpen.value = true
    }
  }

  async function loadOlder() {
    const [first] = messages.value
    if (!first || !isOpen.value || older.value === 'loading' || older.value === 'ended') return
    older.value = 'loading'
    try {
      let found = await getSessionMessages(chat, first)
      if (!found.length) found = await askOlder(first)
      showKept(found)
      older.value = found.length ? 'more' : 'ended'
    } catch (failure) {
      if (!wasGivenUp(failure)) older.value = 'failed'
    }
  }

  /** From the server, with whatever the phone keeps among them. */
  async function askOlder(first: ChatMessage) {
    const anchor = messages.value.find(({ local }) => local !== 'unnamed')
    if (!anchor) return []
    const { rows, isStart } = await ask({ lastMessageId: anchor.id, pageSize: PAGE })
    const fresh = rows.filter(({ id }) => !find(id))
    // the one that was asked from goes along: it follows the last of them
    await addMessages(chat, { rows: [...fresh, anchor], isStart: isStart || !fresh.length })
    show([{ ...anchor, gap: undefined }])
    const found = await getSessionMessages(chat, first)
    return found.length ? found : joinAnswer({ rows: fresh, isStart }, find, []).messages
  }

  watch(
    () => messages.value.at(-1),
    last => {
      if (last) void updateLastMessage(chat, last, messages.value.findLast(({ self }) => !self)?.senderId)
    },
  )

  return reactive({ messages, older, open, isOpen, renew, loadOlder, ...writing })
}

const comesTrue = (condition: () => boolean) =>
  new Promise<void>(resolve => {
    const stop = watch(condition, now => now && (stop(), resolve()))
  })
