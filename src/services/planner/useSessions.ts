import { computed, reactive, ref } from 'vue'
import { deleteChatHistory, getChatHistory, type StoredMessage } from '@/api/chatHistory'
import { t } from '@/locale/translator'
import { usePagedList } from '@/utils/load/pagedList'
import { showFailure, showModal, showToast } from '@/utils/screen/dialogs'
import { groupMessagesBySession, groupOf, matching, timeOf, type PlannerSession } from './sessions'

const LIMIT = 20

/** Rises when something was said or deleted, on whichever screen: lists that are older catch up. */
const changes = ref(0)
export const noteChange = () => void changes.value++

/** The user's conversations with the assistant, for `PagedList`: the service sends their messages page by page. */
export function useSessions() {
  /** By conversation: its last message then. What is said in it later is there again. */
  const deleted = reactive(new Map<string, number>())
  const isGone = (message: StoredMessage) => timeOf(message) <= (deleted.get(groupOf(message)) ?? -1)
  let seen = 0

  const messages = usePagedList(
    async (page, signal) => {
      seen = changes.value
      const { last, ...found } = await getChatHistory({ page: page - 1, size: LIMIT }, signal)
      return { data: { ...found, ...(last !== undefined && { totalPage: last ? page : Infinity }) } }
    },
    { key: message => message.id ?? `${groupOf(message)} ${timeOf(message)} ${message.content}`, limit: LIMIT, immediate: false, hasLeft: isGone },
  )

  /** What is searched for, among what is on the phone; nothing while the search is closed. */
  const searched = ref<string>()
  const sessions = computed(() => groupMessagesBySession(messages.items.filter(message => !isGone(message))))
  const items = computed(() => matching(sessions.value, searched.value ?? ''))

  async function remove({ groupId, lastTime }: PlannerSession) {
    if (!(await showModal({ title: t('travel.deleteConversation'), content: t('travel.deleteConfirm'), confirmText: t('travel.delete'), danger: true }))) return
    try {
      await deleteChatHistory(groupId)
    } catch (failure) {
      return showFailure(failure)
    }
    deleted.set(groupId, lastTime)
    noteChange()
    showToast({ text: t('travel.deleted'), icon: 'success' })
    void messages.renew()
  }

  return reactive({
    items,
    state: messages.state,
    searched,
    keyOf: ({ groupId }: PlannerSession) => groupId,
    search: (text: string) => (searched.value = text),
    toggleSearch: () => (searched.value = searched.value === undefined ? '' : undefined),
    refresh: messages.refresh,
    more: async () => {
      if (!searched.value?.trim()) await messages.more()
    },
    /** For coming to view: loads what was never loaded, or has changed since. */
    async catchUp() {
      if (!sessions.value.length) await messages.refresh()
      else if (seen !== changes.value) await messages.renew()
    },
    remove,
  })
}

export type PlannerSessions = ReturnType<typeof useSessions>
