import { computed, reactive, ref } from 'vue'
import { deleteChatHistory, getChatHistory, type StoredPlannerMessage } from '@/api/chatHistory'
import { t } from '@/locale/translator'
import { usePagedList } from '@/utils/load/pagedList'
import { showError, showModal, showToast } from '@/utils/screen/dialogs'
import { groupMessagesBySession, getGroupId, filterSessions, getMessageTime, type PlannerSession } from './sessions'

const MESSAGES_PER_PAGE = 20

/** How often a message was sent or a conversation deleted. Tells lists on other screens that they must reload. */
const changeCount = ref(0)
export const markSessionsChanged = () => void changeCount.value++

/**
 * The user's conversations with the travel assistant, for `PagedList`. The server returns only messages, from which the
 * conversations are created.
 */
export function usePlannerSessions() {
  /**
   * Deleted conversations, with the time of their last message. If there are newer messages, the conversation appears
   * again.
   */
  const deleted = reactive(new Map<string, number>())
  const isDeleted = (message: StoredPlannerMessage) =>
    getMessageTime(message) <= (deleted.get(getGroupId(message)) ?? -1)
  let loadedChangeCount = 0

  const messages = usePagedList(
    async (page, signal) => {
      loadedChangeCount = changeCount.value
      const { last, ...messagePage } = await getChatHistory({ page: page - 1, size: MESSAGES_PER_PAGE }, signal)
      return { data: { ...messagePage, ...(last !== undefined && { totalPage: last ? page : Infinity }) } }
    },
    {
      key: message => message.id ?? `${getGroupId(message)} ${getMessageTime(message)} ${message.content}`,
      limit: MESSAGES_PER_PAGE,
      immediate: false,
      isRemovedOnServer: isDeleted,
    },
  )

  /** What the user searches for in the loaded conversations. Undefined while the search field is closed. */
  const searchText = ref<string>()
  const sessions = computed(() => groupMessagesBySession(messages.items.filter(message => !isDeleted(message))))
  const items = computed(() => filterSessions(sessions.value, searchText.value ?? ''))

  async function deleteSession({ groupId, lastTime }: PlannerSession) {
    // only the conversation links to itineraries that were saved from it
    const content = `${t('travel.deleteConfirm')}\n\n${t('travel.deleteConfirmSaved')}`
    if (
      !(await showModal({
        title: t('travel.deleteConversation'),
        content,
        confirmText: t('travel.delete'),
        danger: true,
      }))
    )
      return
    try {
      await deleteChatHistory(groupId)
      deleted.set(groupId, lastTime)
      markSessionsChanged()
      showToast({ text: t('travel.deleted'), icon: 'success' })
    } catch (error) {
      showError(error)
    }
    // also after an error, because the conversation may have been deleted nevertheless
    void messages.refetchInBackground()
  }

  return reactive({
    items,
    state: messages.state,
    searchText,
    getKey: ({ groupId }: PlannerSession) => groupId,
    search: (text: string) => (searchText.value = text),
    toggleSearch: () => (searchText.value = searchText.value === undefined ? '' : undefined),
    refetch: messages.refetch,
    more: async () => {
      if (!searchText.value?.trim()) await messages.more()
    },
    /**
     * Must be called when the screen is shown. Reloads the list if it is empty or conversations have changed on another
     * screen.
     */
    async refetchIfChanged() {
      if (!sessions.value.length) await messages.refetch()
      else if (loadedChangeCount !== changeCount.value) await messages.refetchInBackground()
    },
    remove: deleteSession,
  })
}

/** The user's conversations with the travel assistant, with the functions to search, load and delete them. */
export type PlannerSessions = ReturnType<typeof usePlannerSessions>
