import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { aiTravel } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import {
  either,
  flag,
  id,
  list,
  milliseconds,
  withDefault,
  record,
  text,
  type Infer,
  type Schema,
} from '@/utils/server/read'

/**
 * One message of a conversation with the travel assistant. The assistant's messages may contain a whole response as
 * JSON.
 */
const storedPlannerMessageSchema = record(
  { content: withDefault(text, ''), role: withDefault(text, 'USER') },
  { id, group_id: text, groupId: text, created_at: milliseconds, createdAt: milliseconds },
)
export type StoredPlannerMessage = Infer<typeof storedPlannerMessageSchema>

interface StoredPlannerMessagePage {
  list: StoredPlannerMessage[]
  /** Number of rows received, including invalid ones. */
  receivedCount?: number
  /** Whether this is the last page; undefined if the service does not say. */
  last?: boolean
}
const messageListSchema: Schema<StoredPlannerMessagePage> = value =>
  Array.isArray(value) ? { list: list(storedPlannerMessageSchema)(value), receivedCount: value.length } : undefined
const messagePageSchema: Schema<StoredPlannerMessagePage> = value => {
  const messagePage = record({}, { content: messageListSchema, last: flag })(value)
  return messagePage?.content && { ...messagePage.content, last: messagePage.last }
}
/** The response is a page or a plain list, with or without an envelope. */
const historyResponseSchema: Schema<{
  data?: StoredPlannerMessagePage
  success?: boolean
  message?: string
}> = value => {
  const data = either(messageListSchema, messagePageSchema)(value)
  return data
    ? { data, success: true }
    : record({}, { success: flag, message: text, data: either(messageListSchema, messagePageSchema) })(value)
}

/** Page numbers start at 0. */
interface Paging {
  page?: number
  size?: number
}

async function fetchMessagePage(
  url: (typeof endpoints)['chatHistory' | 'chatHistoryMessages'],
  query: Record<string, string | number | undefined>,
  signal?: AbortSignal,
): Promise<StoredPlannerMessagePage> {
  const { success, data, message } = await aiTravel.get(url, query, { schema: historyResponseSchema, signal })
  if (!success) throw new RefusedError(message || t('travel.failedToLoad'))
  return data ?? { list: [] }
}

/** Returns the messages from all of the user's conversations with the travel assistant, newest first. */
export const getChatHistory = ({ page, size }: Paging = { page: 0, size: 20 }, signal?: AbortSignal) =>
  fetchMessagePage(endpoints.chatHistory, { page, size }, signal)

/** Returns the messages of one conversation with the travel assistant. */
export const getChatHistoryByGroup = (
  groupId: string,
  { page, size }: Paging = { page: 0, size: 50 },
  signal?: AbortSignal,
) => fetchMessagePage(endpoints.chatHistoryMessages, { groupId, page, size }, signal)

/** Deletes a conversation with the travel assistant. */
export async function deleteChatHistory(groupId: string) {
  const { success, message } = await aiTravel.delete(
    aiTravel.path(endpoints.chatHistoryGroup, { groupId }),
    undefined,
    {
      schema: value => record({}, { success: flag, message: text })(value) ?? {},
      onLostResponse: () => async () => !(await getChatHistoryByGroup(groupId)).list.length && { success: true },
    },
  )
  if (success === false) throw new RefusedError(message || t('travel.failedToDelete'))
}
