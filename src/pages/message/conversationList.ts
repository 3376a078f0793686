import { computed } from 'vue'
import { getMessageList, type ConversationRow } from '@/api/message'
import { sessionList, updateSessionsFromApi, type ChatSession } from '@/services/chat/chatSessions'
import { mergeSupportConversation } from '@/services/chat/findSupportChat'
import { useAppStore } from '@/store/app'
import { usePagedList, type PagedList } from '@/utils/load/pagedList'

/** Tabs of the conversation list, in display order. */
export const CONVERSATION_TABS = [
  { value: 'ALL', title: 'chatList.tabAll' },
  { value: 'TRADE', title: 'chatList.tabTrade' },
  { value: 'SYSTEM', title: 'chatList.tabSystem' },
] as const
export type ConversationTab = (typeof CONVERSATION_TABS)[number]['value']

const PAGE_SIZE = 20

const isInTab = (tab: ConversationTab) => (session: ChatSession) =>
  tab === 'ALL' || session.source?.toUpperCase() === tab
const hasUnread = ({ unreadCount }: ChatSession) => unreadCount > 0
const compareUnreadFirst = (a: ChatSession, b: ChatSession) =>
  Number(hasUnread(b)) - Number(hasUnread(a)) || b.lastMessageTime! - a.lastMessageTime!

/** Returns the number of unread messages in the conversations of a tab. */
export const countUnreadMessages = (tab: ConversationTab) =>
  sessionList.value.filter(isInTab(tab)).reduce((sum, { unreadCount }) => sum + unreadCount, 0)

/**
 * The conversations of one tab, for `PagedList`. Those stored on the phone are shown immediately and merged with the
 * pages from the server, which are loaded only while the tab is selected. The unread counts of all tabs come from the
 * tab "ALL", so that one must be loaded first.
 */
export function useConversationList(tab: ConversationTab, isSelected: () => boolean) {
  const pages = usePagedList<ConversationRow>(
    async (page, signal) => {
      const response = await getMessageList(tab, { page, size: PAGE_SIZE, signal })
      const { list, receivedCount } = response.data
      // a response without a list must not change the stored conversations
      if (receivedCount !== undefined)
        await updateSessionsFromApi(
          list,
          tab !== 'ALL' || page > 1 ? undefined : receivedCount < PAGE_SIZE ? 'all' : 'newest',
        )
      mergeSupportConversation(String(useAppStore().uid), list).catch(error =>
        console.warn('[Chat] Support chat not found:', error),
      )
      return response
    },
    { limit: PAGE_SIZE, key: ({ id }) => String(id), immediate: isSelected(), refetchOnShow: isSelected },
  )
  const conversations = computed(() => sessionList.value.filter(isInTab(tab)).sort(compareUnreadFirst))
  return computed((): PagedList<ChatSession> => ({ ...pages, items: conversations.value, getKey: ({ key }) => key }))
}
