import { computed, reactive, ref } from 'vue'
import { deleteChatHistory, getChatHistory, type StoredMessage } from '@/api/chatHistory'
import { t } from '@/locale/translator'
import { usePagedList } from '@/utils/load/pagedList'
import { showError, showModal, showToast } from '@/utils/screen/dialogs'
import { groupMessagesBySession, getGroupId, filterSessions, getMessageTime, type PlannerSession } from './sessions'

const LIMIT = 20

/** Incremented when a message is sent or a conversation deleted, so that lists on other screens reload. */
const changes = ref(0)
export const markSessionsChanged = () => void changes.value++

/** The user's conversations with the assistant, for `PagedList`. The server returns pages of messages, which are grouped here. */
export function usePlannerSessions() {
  /** Deleted conversations with the time of their last message. Newer messages make a conversation reappear. */
  const deleted = reactive(new Map<string, number>())
  const isDeleted = (message: StoredMessage) => getMessageTime(message) <= (deleted.get(getGroupId(message)) ?? -1)
  let seen = 0

  const messages = usePagedList(
    async (page, signal) => {
      seen = changes.value
      const { last, ...found } = await getChatHistory({ page: page - 1, size: LIMIT }, signal)
      return { data: { ...found, ...(last !== undefined && { totalPage: last ? page : Infinity }) } }
    },
    { key: message => message.id ?? `${getGroupId(message)} ${getMessageTime(message)} ${message.content}`, limit: LIMIT, immediate: false, hasLeft: isDeleted },
  )

  /** Filters the loaded conversations. Undefined while the search field is closed. */
  const searchText = ref<string>()
  const sessions = computed(() => groupMessagesBySession(messages.items.filter(message => !isDeleted(message))))
  const items = computed(() => filterSessions(sessions.value, searchText.value ?? ''))

  async function remove({ groupId, lastTime }: PlannerSession) {
    if (!(await showModal({ title: t('travel.deleteConversation'), content: t('travel.deleteConfirm'), confirmText: t('travel.delete'), danger: true }))) return
    try {
      await deleteChatHistory(groupId)
    } catch (error) {
      return showError(error)
    }
    deleted.set(groupId, lastTime)
    markSessionsChanged()
    showToast({ text: t('travel.deleted'), icon: 'success' })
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
    /** Call when the screen is shown: reloads if nothing is loaded or conversations have changed. */
    async refetchIfChanged() {
      if (!sessions.value.length) await messages.refetch()
      else if (seen !== changes.value) await messages.refetchInBackground()
    },
    remove,
  })
}

export type PlannerSessions = ReturnType<typeof usePlannerSessions>
