import { computed } from 'vue'
import { getMessageList, type ConversationRow } from '@/api/message'
import { sessionList, updateSessionsFromApi, type ChatSession } from '@/services/chat/chatSessions'
import { findSupportChat } from '@/services/chat/findSupportChat'
import { useAppStore } from '@/store/app'
import { usePagedList, type PagedList } from '@/utils/load/pagedList'

export const TABS = [
  { value: 'ALL', title: 'chatList.tabAll' },
  { value: 'TRADE', title: 'chatList.tabTrade' },
  { value: 'SYSTEM', title: 'chatList.tabSystem' },
] as const
export type TabName = (typeof TABS)[number]['value']

const PAGE_SIZE = 20

const isInTab = (tab: TabName) => (session: ChatSession) => tab === 'ALL' || session.source?.toUpperCase() === tab
const countUnread = ({ unreadCount }: ChatSession) => Number(unreadCount > 0)
const compareUnreadFirst = (a: ChatSession, b: ChatSession) => countUnread(b) - countUnread(a) || b.lastMessageTime! - a.lastMessageTime!

export const unreadIn = (tab: TabName) => sessionList.value.filter(isInTab(tab)).reduce((sum, { unreadCount }) => sum + unreadCount, 0)

/** The conversations of one tab. Stored ones are shown immediately and merged with the pages from the server. */
export function useConversations(tab: TabName, isChosen: () => boolean) {
  const pages = usePagedList<ConversationRow>(
    async (page, signal) => {
      const reply = await getMessageList(tab, { page, size: PAGE_SIZE, signal })
      const { list, receivedCount } = reply.data
      // a response without a list must not change the stored conversations
      if (receivedCount !== undefined) await updateSessionsFromApi(list, tab !== 'ALL' || page > 1 ? undefined : receivedCount < PAGE_SIZE ? 'all' : 'newest')
      findSupportChat(String(useAppStore().uid), list).catch(error => console.warn('[Chat] Nothing new from the support:', error))
      return reply
    },
    { limit: PAGE_SIZE, key: ({ id }) => String(id), immediate: isChosen(), refetchOnShow: isChosen },
  )
  const rows = computed(() => sessionList.value.filter(isInTab(tab)).sort(compareUnreadFirst))
  return computed((): PagedList<ChatSession> => ({ ...pages, items: rows.value, getKey: ({ key }) => key }))
}
