import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { markMessagesRead } from '@/api/message'
import { t, translator } from '@/locale/translator'
import { fetchMessages } from '@/services/chat/fetchMessages'
import { addMessages, getSessionMessages, MESSAGES_PER_PAGE, type Chat } from '@/services/chat/chatMessages'
import { findSessionId, markReadUpTo, markSessionAsRead, updateLastMessage } from '@/services/chat/chatSessions'
import { compareMessages, hasServerId, isUnsent, mergeMessagePage, dropBeforeGap, markEarlierAsRead, type MessagePage, type ChatMessage } from '@/services/chat/messages'
import { storeOutgoing, loadOutbox, STORAGE_TIMEOUT_MS, getOutgoingOfChat } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { waitUntil, wait } from '@/utils/screen/wait'
import { isAborted } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { useReadReports } from './readReports'
import { useWriting } from './writing'

/** Messages asked for when only a few can be new. */
const FEW = 10
/** How many older pages are loaded, at most, to find the first unread message. */
const MAX_UNREAD_PAGES = 5

const isUnread = ({ self, status }: ChatMessage) => !self && status === 'UNREAD'
const isRead = ({ self, status }: ChatMessage) => !self && status !== 'UNREAD'

export type Conversation = ReturnType<typeof useConversation>

/**
 * The messages of one chat. What the phone has kept shows at once, and the server's join it; what was written here and
 * not sent is always among them.
 * @param isAtEnd the newest message is in view: only then may what is on view give way to newer ones.
 */
export function useConversation(chat: Chat, isAtEnd: () => boolean) {
  /** What the server has shown, without a gap. */
  const known = shallowRef<readonly ChatMessage[]>([])
  const older = ref<'more' | 'loading' | 'failed' | 'ended'>('more')
  /** The server has answered, or failed to. */
  const isOpen = ref(false)
  /** It has not answered since the chat was opened. */
  const hasFailed = ref(false)
  const call = new AbortController()
  onScopeDispose(() => call.abort())

  const find = (id: Id) => known.value.find(message => String(message.id) === String(id))

  const messages = computed(() => {
    const start = known.value[0]?.time ?? 0
    const own = getOutgoingOfChat(chat).filter(message => !find(message.id) && (isUnsent(message) || message.time >= start))
    return markEarlierAsRead([...known.value, ...own].sort(compareMessages))
  })

  function show(added: readonly ChatMessage[]) {
    const all = new Map(known.value.map(message => [String(message.id), message]))
    for (const message of added) all.set(String(message.id), message)
    known.value = dropBeforeGap([...all.values()].sort(compareMessages))
    const first = known.value[0]
    if (first?.gap && older.value === 'ended') older.value = 'more'
    // what was not sent goes along with the newest
    let { time = 0 } = known.value.at(-1) ?? {}
    for (const message of getOutgoingOfChat(chat)) if (isUnsent(message) && message.time < (first?.time ?? 0)) storeOutgoing({ ...message, time: ++time })
  }

  const ask = (question: { lastMessageId?: Id; pageSize: number }, quiet = true) => fetchMessages(chat, question, { signal: call.signal, quiet })

  /** How an answer joins what is known. What was written here and stands in it has arrived. */
  function join(answer: MessagePage) {
    const own = getOutgoingOfChat(chat).filter(message => !hasServerId(message))
    const joined = mergeMessagePage(answer, find, getOutgoingOfChat(chat))
    for (const { key, id, status } of joined) {
      const message = own.find(one => one.key === key)
      if (message) storeOutgoing({ ...message, id, status })
    }
    return joined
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
    let joined = join(answer)
    isOpen.value = true
    hasFailed.value = false
    // what was lost before may come now
    if (older.value === 'failed') older.value = 'more'
    if (joined[0]?.gap && known.value.length && !isAtEnd()) {
      // whoever reads further up is not torn away from what these do not join
      await waitUntil(isAtEnd)
      joined = join(answer)
    }
    show(joined)
    report(joined)
    if (newest) void markReadUpTo(chat, newest)
    void translate()
    return joined
  }

  const showKept = (found: readonly ChatMessage[]) => show(found.filter(({ id }) => !find(id)))
  const kept = Promise.race([Promise.all([getSessionMessages(chat), loadOutbox(chat.uid)]).then(([found]) => showKept(found)), wait(STORAGE_TIMEOUT_MS)])

  /** The first unread message, which may be older than the newest page: loads more until one of them has been read. */
  async function findFirstUnread(newest: readonly ChatMessage[]) {
    let page = newest
    let first = page.find(isUnread)
    for (let pages = 0; first && pages < MAX_UNREAD_PAGES && page.length && !page.some(isRead); pages++) {
      const oldest = known.value[0]!
      await loadOlder()
      // the list may have asked for them before
      await waitUntil(() => older.value !== 'loading')
      page = known.value.filter(message => compareMessages(message, oldest) < 0)
      first = page.find(isUnread) ?? first
      report(page)
    }
    return first
  }

  /** Answers with the first message that is new to the user. */
  async function open() {
    isOpen.value = false
    void markSessionAsRead(chat)
    try {
      const unread = await findFirstUnread(await renew({ pageSize: MESSAGES_PER_PAGE, quiet: false }))
      findSessionId(chat)
        .then(sessionId => markMessagesRead({ all: true, sessionId }))
        .catch(failure => console.warn('[Chat] Not marked as read:', failure))
      return unread
    } catch (failure) {
      if (isAborted(failure)) return undefined
      hasFailed.value = true
      // an empty chat says so itself
      await kept
      if (messages.value.length) showToast(t('chat.loadFailToast'))
      return undefined
    } finally {
      isOpen.value = true
    }
  }

  async function loadOlder() {
    const [first] = known.value
    if (!first || older.value === 'loading' || older.value === 'ended') return
    older.value = 'loading'
    try {
      let found = await getSessionMessages(chat, first)
      if (!found.length) {
        // the server may be slow to answer at all
        await waitUntil(() => isOpen.value)
        found = await askOlder(first)
      }
      showKept(found)
      // newer ones may have taken the place of all that was on view
      older.value = found.length || find(first.id) === undefined ? 'more' : 'ended'
      void translate()
    } catch (failure) {
      older.value = isAborted(failure) ? 'more' : 'failed'
    }
  }

  /** From the server, with whatever the phone keeps among them. */
  async function askOlder(first: ChatMessage) {
    const { rows, isStart } = await ask({ lastMessageId: first.id, pageSize: MESSAGES_PER_PAGE })
    const fresh = rows.filter(({ id }) => !find(id))
    // the one that was asked from goes along: it follows the last of them
    await addMessages(chat, { rows: [...fresh, first], isStart: isStart || !fresh.length })
    if (find(first.id)) show([{ ...first, gap: undefined }])
    const found = await getSessionMessages(chat, first)
    return found.length ? found : mergeMessagePage({ rows: fresh, isStart }, find)
  }

  let isTranslating = false
  /** Translations into a former language of the user's give way to those into this one, the newest first. */
  async function translate() {
    if (isTranslating) return
    isTranslating = true
    try {
      for (;;) {
        const index = known.value.findLastIndex(({ self, language }) => !self && language !== translator.locale)
        const [old, next] = known.value.slice(index, index + 2)
        // the newest come in it by themselves
        if (index < 0 || !old || !next) return
        const { rows, isStart } = await ask({ lastMessageId: next.id, pageSize: MESSAGES_PER_PAGE })
        const answer = { rows: [...rows, next], isStart }
        void addMessages(chat, answer)
        show(mergeMessagePage(answer, find))
        // the server has it no more
        if (find(old.id)?.language === old.language) return
      }
    } catch (failure) {
      if (!isAborted(failure)) console.warn('[Chat] Not translated:', failure)
    } finally {
      isTranslating = false
    }
  }

  watch(
    () => messages.value.findLast(message => !isUnsent(message)),
    last => last && void updateLastMessage(chat, last),
  )

  const writing = useWriting(chat, { last: () => messages.value.at(-1), newest: () => newest, renew })
  return reactive({ messages, older, open, isOpen, hasFailed, renew, loadOlder, ...writing })
}
