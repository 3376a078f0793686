import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { markMessagesRead } from '@/api/message'
import { t, translator } from '@/locale/translator'
import { fetchMessages } from '@/services/chat/fetchMessages'
import { addMessages, getSessionMessages, MESSAGES_PER_PAGE, type Chat } from '@/services/chat/chatMessages'
import { findSessionId, markReadUpTo, markSessionAsRead, updateLastMessage } from '@/services/chat/chatSessions'
import {
  compareMessages,
  hasServerId,
  isUnsent,
  mergeMessagePage,
  removeMessagesBeforeGap,
  markEarlierAsRead,
  type MessagePage,
  type ChatMessage,
} from '@/services/chat/messages'
import { storeOutgoingMessage, loadOutbox, STORAGE_TIMEOUT_MS, getOutgoingMessagesOfChat } from '@/services/chat/outbox'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { waitUntil, wait } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import { isAborted } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { useMessageSending } from './messageSending'
import { useReadReceipts } from './readReceipts'

/** Number of messages to fetch when only a few can be new. */
const REFETCH_PAGE_SIZE = 10
/** For how long an unsent message moves to the end of the chat when many others have followed it. */
const UNSENT_AT_END_MS = 86_400_000
/** How many older pages are loaded, at most, to find the first unread message. */
const MAX_PAGES_TO_FIRST_UNREAD = 5

const isReceivedUnread = ({ self, status }: ChatMessage) => !self && status === 'UNREAD'
const isReceivedRead = ({ self, status }: ChatMessage) => !self && status !== 'UNREAD'

export type Conversation = ReturnType<typeof useConversation>

/**
 * Loads and sends the messages of one chat. Messages stored on the phone are shown immediately and merged with those
 * from the server. Unsent messages of the last day are always included.
 * @param isAtEnd whether the newest message is in view. If messages are missing between the list and newer ones, the
 * newer ones replace the list only then.
 */
export function useConversation(chat: Chat, isAtEnd: () => boolean) {
  /** Messages that the server has returned, now or earlier, without a gap between them. */
  const serverMessages = shallowRef<readonly ChatMessage[]>([])
  /** Whether there are older messages to load, or the state of the request for them. */
  const olderStatus = ref<'more' | 'loading' | 'failed' | 'ended'>('more')
  /** Whether the first request for messages has finished, successfully or not. */
  const isFirstRequestDone = ref(false)
  /** Whether opening the chat has failed, and no messages have been loaded since. */
  const hasLoadFailed = ref(false)
  const { isVisible } = usePage()
  const controller = new AbortController()
  onScopeDispose(() => controller.abort())

  const findServerMessage = (id: Id) => serverMessages.value.find(message => String(message.id) === String(id))

  const messages = computed(() => {
    const oldestTime = olderStatus.value === 'ended' ? 0 : (serverMessages.value[0]?.time ?? 0)
    const outgoing = getOutgoingMessagesOfChat(chat).filter(
      message => !findServerMessage(message.id) && message.time >= oldestTime,
    )
    return markEarlierAsRead([...serverMessages.value, ...outgoing].sort(compareMessages))
  })

  /** Adds messages to the list, or replaces those with the same id. */
  function showMessages(added: readonly ChatMessage[]) {
    const messagesById = new Map(serverMessages.value.map(message => [String(message.id), message]))
    for (const message of added) messagesById.set(String(message.id), message)
    serverMessages.value = removeMessagesBeforeGap([...messagesById.values()].sort(compareMessages))
    const oldest = serverMessages.value[0]
    if (oldest?.gap && olderStatus.value === 'ended') olderStatus.value = 'more'
    // move recent unsent messages that are older than the whole list to its end
    let { time = 0 } = serverMessages.value.at(-1) ?? {}
    const movedSince = getServerTime() - UNSENT_AT_END_MS
    for (const message of getOutgoingMessagesOfChat(chat))
      if (isUnsent(message) && message.writtenAt > movedSince && message.time < (oldest?.time ?? 0))
        storeOutgoingMessage({ ...message, time: ++time })
  }

  /** @param isBackground whether the user did not start the request, so that it must not open the sign-in screen. */
  const requestMessages = (query: { lastMessageId?: Id; pageSize: number }, isBackground = true) =>
    fetchMessages(chat, query, { signal: controller.signal, isBackground })

  /**
   * Merges a page from the server with the known messages. Outgoing messages that the page contains are marked as sent.
   */
  function mergePage(page: MessagePage) {
    const unconfirmed = getOutgoingMessagesOfChat(chat).filter(message => !hasServerId(message))
    const merged = mergeMessagePage(page, findServerMessage, getOutgoingMessagesOfChat(chat))
    for (const { key, id, status } of merged) {
      const message = unconfirmed.find(outgoing => outgoing.key === key)
      if (message) storeOutgoingMessage({ ...message, id, status })
    }
    return merged
  }

  const sendReadReceipts = useReadReceipts(chat, ids =>
    showMessages(ids.flatMap(id => findServerMessage(id) ?? []).map(message => ({ ...message, status: 'READ' }))),
  )
  /**
   * Time of the newest message received from the server, up to which the chat counts as read; undefined before the
   * first response.
   */
  let newestTime: number | undefined

  /** Fetches, shows and returns the newest messages. */
  async function loadNewest({ pageSize = REFETCH_PAGE_SIZE, isBackground = true } = {}) {
    if (!chat.userId) return []
    const page = await requestMessages({ pageSize }, isBackground)
    await storedMessagesLoaded
    if (page.rows.length || page.isStart) newestTime = Math.max(newestTime ?? 0, ...page.rows.map(({ time }) => time))
    void addMessages(chat, page)
    // messages count as read once they are shown
    await waitUntil(() => isVisible.value)
    let merged = mergePage(page)
    isFirstRequestDone.value = true
    hasLoadFailed.value = false
    // the connection works again, so older messages can be retried
    if (olderStatus.value === 'failed') olderStatus.value = 'more'
    if (merged[0]?.gap && serverMessages.value.length && !isAtEnd()) {
      // messages are missing between the list and this page: do not replace the list while the user reads further up
      await waitUntil(isAtEnd)
      merged = mergePage(page)
    }
    showMessages(merged)
    const last = messages.value.findLast(message => !isUnsent(message))
    if (last) void updateLastMessage(chat, last)
    sendReadReceipts(merged)
    if (newestTime) void markReadUpTo(chat, newestTime)
    void updateTranslations()
    return merged
  }

  const showStoredMessages = (stored: readonly ChatMessage[]) =>
    showMessages(stored.filter(({ id }) => !findServerMessage(id)))
  const storedMessagesLoaded = Promise.race([
    Promise.all([getSessionMessages(chat), loadOutbox(chat.uid)]).then(([stored]) => showStoredMessages(stored)),
    wait(STORAGE_TIMEOUT_MS),
  ])

  /** Returns the first unread message. Loads older pages until one contains a read message. */
  async function findFirstUnread(newest: readonly ChatMessage[]) {
    let page = newest
    let firstUnread = page.find(isReceivedUnread)
    for (
      let pages = 0;
      firstUnread && pages < MAX_PAGES_TO_FIRST_UNREAD && page.length && !page.some(isReceivedRead);
      pages++
    ) {
      const oldest = serverMessages.value[0]!
      await loadOlder()
      // the list may already be loading older messages
      await waitUntil(() => olderStatus.value !== 'loading')
      page = serverMessages.value.filter(message => compareMessages(message, oldest) < 0)
      firstUnread = page.find(isReceivedUnread) ?? firstUnread
      sendReadReceipts(page)
    }
    return firstUnread
  }

  /**
   * Marks the whole chat as read, then loads messages that have arrived meanwhile: they are marked as read too, even if
   * the response was lost.
   */
  async function markAllAsRead() {
    const sessionId = await findSessionId(chat)
    await markMessagesRead({ all: true, sessionId }).finally(loadNewest)
  }

  /** Loads the newest messages, marks the whole chat as read and returns the message that was the first unread one. */
  async function open() {
    isFirstRequestDone.value = false
    void markSessionAsRead(chat)
    try {
      const firstUnread = await findFirstUnread(await loadNewest({ pageSize: MESSAGES_PER_PAGE, isBackground: false }))
      markAllAsRead().catch(error => console.warn('[Chat] Not marked as read:', error))
      return firstUnread
    } catch (error) {
      // `loadNewest` may have succeeded meanwhile
      if (isAborted(error) || isFirstRequestDone.value) return undefined
      hasLoadFailed.value = true
      // without messages, `ChatMessageList` shows the error in their place
      await storedMessagesLoaded
      if (messages.value.length) showToast(t('chat.loadFailToast'))
      return undefined
    } finally {
      isFirstRequestDone.value = true
    }
  }

  async function loadOlder() {
    const [oldest] = serverMessages.value
    if (!oldest || olderStatus.value === 'loading' || olderStatus.value === 'ended') return
    olderStatus.value = 'loading'
    try {
      let older = await getSessionMessages(chat, oldest)
      if (!older.length) {
        // on a slow connection, a second request would delay the first one, and both could time out
        await waitUntil(() => isFirstRequestDone.value)
        older = await fetchOlder(oldest)
      }
      // the list may mark a gap that the stored messages do not have
      const current = findServerMessage(oldest.id)
      if (current?.gap) showMessages([{ ...current, gap: undefined }])
      showStoredMessages(older)
      // the list may have been replaced by newer messages in the meantime
      olderStatus.value = older.length || !current ? 'more' : 'ended'
      void updateTranslations()
    } catch (error) {
      olderStatus.value = isAborted(error) ? 'more' : 'failed'
    }
  }

  /** Fetches the messages before `oldest` from the server, stores and returns them. */
  async function fetchOlder(oldest: ChatMessage) {
    const { rows, isStart } = await requestMessages({ lastMessageId: oldest.id, pageSize: MESSAGES_PER_PAGE })
    const newRows = rows.filter(({ id }) => !findServerMessage(id))
    // include `oldest`, which directly follows the fetched messages
    await addMessages(chat, { rows: [...newRows, oldest], isStart: isStart || !newRows.length })
    const stored = await getSessionMessages(chat, oldest)
    return stored.length ? stored : mergeMessagePage({ rows: newRows, isStart }, findServerMessage)
  }

  let isUpdatingTranslations = false
  /**
   * After the user has changed the app's language, fetches the received messages again in that language, newest first.
   */
  async function updateTranslations() {
    if (isUpdatingTranslations) return
    isUpdatingTranslations = true
    try {
      for (;;) {
        const index = serverMessages.value.findLastIndex(
          ({ self, language }) => !self && language !== translator.locale,
        )
        const [outdated, next] = serverMessages.value.slice(index, index + 2)
        // nothing left to update, except perhaps the newest message, which `loadNewest` fetches again
        if (index < 0 || !outdated || !next) return
        const { rows, isStart } = await requestMessages({ lastMessageId: next.id, pageSize: MESSAGES_PER_PAGE })
        const page = { rows: [...rows, next], isStart }
        void addMessages(chat, page)
        showMessages(mergeMessagePage(page, findServerMessage))
        // stop if the response did not contain the outdated message, because the server has deleted it
        if (findServerMessage(outdated.id)?.language === outdated.language) return
      }
    } catch (error) {
      if (!isAborted(error)) console.warn('[Chat] Not translated:', error)
    } finally {
      isUpdatingTranslations = false
    }
  }

  const { send, retry } = useMessageSending(chat, {
    getLastMessage: () => messages.value.at(-1),
    getNewestTime: () => newestTime,
    loadNewest,
  })
  return reactive({
    messages,
    olderStatus,
    open,
    isFirstRequestDone,
    hasLoadFailed,
    loadNewest,
    loadOlder,
    send,
    retry,
  })
}
