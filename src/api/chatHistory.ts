import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { aiTravel } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { either, flag, id, list, milliseconds, or, record, text, type Read, type Reader } from '@/utils/server/read'

/** One message of a conversation with the assistant. The assistant's messages may contain a whole response as JSON. */
const storedMessage = record({ content: or(text, ''), role: or(text, 'USER') }, { id, group_id: text, groupId: text, created_at: milliseconds, createdAt: milliseconds })
export type StoredMessage = Read<typeof storedMessage>

interface StoredPage {
  list: StoredMessage[]
  /** Number of rows received, including invalid ones. */
  sent?: number
  /** Undefined if the service does not return it. */
  last?: boolean
}
const rows: Reader<StoredPage> = value => (Array.isArray(value) ? { list: list(storedMessage)(value), sent: value.length } : undefined)
const page: Reader<StoredPage> = value => {
  const found = record({}, { content: rows, last: flag })(value)
  return found?.content && { ...found.content, last: found.last }
}
/** The response is a page or a plain list, with or without an envelope. */
const history: Reader<{ data?: StoredPage; success?: boolean; message?: string }> = value => {
  const data = either(rows, page)(value)
  return data ? { data, success: true } : record({}, { success: flag, message: text, data: either(rows, page) })(value)
}

/** Page numbers start at 0. */
interface Paging {
  page?: number
  size?: number
}

async function ask(url: (typeof endpoints)['chatHistory' | 'chatHistoryMessages'], query: Record<string, string | number | undefined>, signal?: AbortSignal): Promise<StoredPage> {
  const { success, data, message } = await aiTravel.get(url, query, { read: history, signal })
  if (!success) throw new RefusedError(message || t('travel.failedToLoad'))
  return data ?? { list: [] }
}

/** Returns the user's messages from all conversations, newest first. */
export const getChatHistory = ({ page, size }: Paging = { page: 0, size: 20 }, signal?: AbortSignal) => ask(endpoints.chatHistory, { page, size }, signal)

export const getChatHistoryByGroup = (groupId: string, { page, size }: Paging = { page: 0, size: 50 }, signal?: AbortSignal) =>
  ask(endpoints.chatHistoryMessages, { groupId, page, size }, signal)

export async function deleteChatHistory(groupId: string) {
  const { success, message } = await aiTravel.delete(aiTravel.path(endpoints.chatHistoryGroup, { groupId }), undefined, {
    read: value => record({}, { success: flag, message: text })(value) ?? {},
    onLostResponse: () => async () => !(await getChatHistoryByGroup(groupId)).list.length && { success: true },
  })
  if (success === false) throw new RefusedError(message || t('travel.failedToDelete'))
}
