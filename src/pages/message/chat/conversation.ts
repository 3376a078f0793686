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

/** Page size when only a few messages can be new. */
const REFETCH_PAGE_SIZE = 10
/** How many older pages are loaded, at most, to find the first unread message. */
const MAX_UNREAD_PAGES = 5

const isUnread = ({ self, status }: ChatMessage) => !self && status === 'UNREAD'
const isRead = ({ self, status }: ChatMessage) => !self && status !== 'UNREAD'

export type Conversation = ReturnType<typeof useConversation>

/**
 * Loads the messages of one chat. Stored messages are shown immediately and merged with those from the server. Unsent
 * messages are always included.
 * @param isAtEnd whether the newest message is in view: only then may newer messages replace the list.
 */
export function useConversation(chat: Chat, isAtEnd: () => boolean) {
  /** Messages that the server has returned, now or earlier, without a gap between them. */
  const serverMessages = shallowRef<readonly ChatMessage[]>([])
  const older = ref<'more' | 'loading' | 'failed' | 'ended'>('more')
  /** Whether the first request has finished, successfully or not. */
  const isOpen = ref(false)
  /** Whether the messages could not be loaded since the chat was opened. */
  const hasFailed = ref(false)
  const controller = new AbortController()
  onScopeDispose(() => controller.abort())

  const find = (id: Id) => serverMessages.value.find(message => String(message.id) === String(id))

  const messages = computed(() => {
    const start = serverMessages.value[0]?.time ?? 0
    const own = getOutgoingOfChat(chat).filter(message => !find(message.id) && (isUnsent(message) || message.time >= start))
    return markEarlierAsRead([...serverMessages.value, ...own].sort(compareMessages))
  })

  function show(added: readonly ChatMessage[]) {
    const all = new Map(serverMessages.value.map(message => [String(message.id), message]))
    for (const message of added) all.set(String(message.id), message)
    serverMessages.value = dropBeforeGap([...all.values()].sort(compareMessages))
    const first = serverMessages.value[0]
    if (first?.gap && older.value === 'ended') older.value = 'more'
    // keep unsent messages after the newest ones
    let { time = 0 } = serverMessages.value.at(-1) ?? {}
    for (const message of getOutgoingOfChat(chat)) if (isUnsent(message) && message.time < (first?.time ?? 0)) storeOutgoing({ ...message, time: ++time })
  }

  const requestMessages = (question: { lastMessageId?: Id; pageSize: number }, quiet = true) => fetchMessages(chat, question, { signal: controller.signal, quiet })

  /** Merges a response into the known messages. Outgoing messages found in it have been sent. */
  function mergeResponse(answer: MessagePage) {
    const own = getOutgoingOfChat(chat).filter(message => !hasServerId(message))
    const merged = mergeMessagePage(answer, find, getOutgoingOfChat(chat))
    for (const { key, id, status } of merged) {
      const message = own.find(outgoing => outgoing.key === key)
      if (message) storeOutgoing({ ...message, id, status })
    }
    return merged
  }

  const reportRead = useReadReports(chat, ids => show(ids.flatMap(id => find(id) ?? []).map(message => ({ ...message, status: 'READ' }))))
  /** Server time of the newest message received; undefined before the first response. */
  let newest: number | undefined

  /** Fetches and returns the newest messages. */
  async function renew({ pageSize = REFETCH_PAGE_SIZE, quiet = true } = {}) {
    if (!chat.userId) return []
    const answer = await requestMessages({ pageSize }, quiet)
    await loadingStored
    if (answer.rows.length || answer.isStart) newest = Math.max(newest ?? 0, ...answer.rows.map(({ time }) => time))
    void addMessages(chat, answer)
    let merged = mergeResponse(answer)
    isOpen.value = true
    hasFailed.value = false
    // the connection works again, so older messages can be retried
    if (older.value === 'failed') older.value = 'more'
    if (merged[0]?.gap && serverMessages.value.length && !isAtEnd()) {
      // do not replace the list across a gap while the user reads further up
      await waitUntil(isAtEnd)
      merged = mergeResponse(answer)
    }
    show(merged)
    reportRead(merged)
    if (newest) void markReadUpTo(chat, newest)
    void translate()
    return merged
  }

  const showStored = (found: readonly ChatMessage[]) => show(found.filter(({ id }) => !find(id)))
  const loadingStored = Promise.race([Promise.all([getSessionMessages(chat), loadOutbox(chat.uid)]).then(([found]) => showStored(found)), wait(STORAGE_TIMEOUT_MS)])

  /** Returns the first unread message. Loads older pages until one contains a read message. */
  async function findFirstUnread(newest: readonly ChatMessage[]) {
    let page = newest
    let first = page.find(isUnread)
    for (let pages = 0; first && pages < MAX_UNREAD_PAGES && page.length && !page.some(isRead); pages++) {
      const oldest = serverMessages.value[0]!
      await loadOlder()
      // the list may already be loading older messages
      await waitUntil(() => older.value !== 'loading')
      page = serverMessages.value.filter(message => compareMessages(message, oldest) < 0)
      first = page.find(isUnread) ?? first
      reportRead(page)
    }
    return first
  }

  /** Loads the newest messages and returns the first unread one. */
  async function open() {
    isOpen.value = false
    void markSessionAsRead(chat)
    try {
      const unread = await findFirstUnread(await renew({ pageSize: MESSAGES_PER_PAGE, quiet: false }))
      findSessionId(chat)
        .then(sessionId => markMessagesRead({ all: true, sessionId }))
        .catch(error => console.warn('[Chat] Not marked as read:', error))
      return unread
    } catch (error) {
      if (isAborted(error)) return undefined
      hasFailed.value = true
      // an empty chat shows the error itself
      await loadingStored
      if (messages.value.length) showToast(t('chat.loadFailToast'))
      return undefined
    } finally {
      isOpen.value = true
    }
  }

  async function loadOlder() {
    const [first] = serverMessages.value
    if (!first || older.value === 'loading' || older.value === 'ended') return
    older.value = 'loading'
    try {
      let found = await getSessionMessages(chat, first)
      if (!found.length) {
        // the first request may still be pending
        await waitUntil(() => isOpen.value)
        found = await fetchOlder(first)
      }
      showStored(found)
      // the list may have been replaced by newer messages in the meantime
      older.value = found.length || find(first.id) === undefined ? 'more' : 'ended'
      void translate()
    } catch (error) {
      older.value = isAborted(error) ? 'more' : 'failed'
    }
  }

  /** Fetches older messages and merges them with the stored ones. */
  async function fetchOlder(first: ChatMessage) {
    const { rows, isStart } = await requestMessages({ lastMessageId: first.id, pageSize: MESSAGES_PER_PAGE })
    const newRows = rows.filter(({ id }) => !find(id))
    // include `first`, which directly follows the fetched messages
    await addMessages(chat, { rows: [...newRows, first], isStart: isStart || !newRows.length })
    if (find(first.id)) show([{ ...first, gap: undefined }])
    const found = await getSessionMessages(chat, first)
    return found.length ? found : mergeMessagePage({ rows: newRows, isStart }, find)
  }

  let isTranslating = false
  /** Replaces translations into a previous language of the user, newest first. */
  async function translate() {
    if (isTranslating) return
    isTranslating = true
    try {
      for (;;) {
        const index = serverMessages.value.findLastIndex(({ self, language }) => !self && language !== translator.locale)
        const [old, next] = serverMessages.value.slice(index, index + 2)
        // the newest messages are already fetched in the current language
        if (index < 0 || !old || !next) return
        const { rows, isStart } = await requestMessages({ lastMessageId: next.id, pageSize: MESSAGES_PER_PAGE })
        const answer = { rows: [...rows, next], isStart }
        void addMessages(chat, answer)
        show(mergeMessagePage(answer, find))
        // the server no longer has this message
        if (find(old.id)?.language === old.language) return
      }
    } catch (error) {
      if (!isAborted(error)) console.warn('[Chat] Not translated:', error)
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
