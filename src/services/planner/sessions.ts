import type { StoredPlannerMessage } from '@/api/chatHistory'
import { assistantResponseSchema } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { matchesSearch } from '@/utils/text/search'
import { truncate } from '@/utils/text/words'
import { normalizeAssistantPayload } from './answer'

/**
 * A conversation with the travel assistant, as shown in a list. Created from the messages that have been loaded so far.
 */
export interface PlannerSession {
  groupId: string
  title: string
  preview: string
  lastTime: number
  messageCount: number
}

const QUESTION_PREFIX = /^\[Answering: "[^]*?"\]\n\n/

/** Returns the text to send. If the user answers a question of the assistant, it begins with that question. */
export const buildPrompt = (text: string, question?: string) =>
  question ? `[Answering: "${question}"]\n\n${text}` : text

/** Returns the id of the conversation that contains the message. */
export const getGroupId = ({ group_id, groupId }: StoredPlannerMessage) => group_id ?? groupId ?? 'default'
export const getMessageTime = ({ created_at, createdAt }: StoredPlannerMessage) => created_at ?? createdAt ?? 0
export const isFromUser = ({ role }: StoredPlannerMessage) => role.toUpperCase() !== 'ASSISTANT'

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/**
 * Parses an earlier response of the assistant. It is stored as JSON (the whole response or only its `data`) or as plain
 * text, for which this returns undefined.
 */
export function parseStoredAnswer(content: string) {
  if (!content.trimStart().startsWith('{')) return undefined
  try {
    const response: unknown = JSON.parse(content)
    return assistantResponseSchema(isRecord(response) && isRecord(response.data) ? response.data : response)
  } catch {
    // the JSON may be cut off: show a message instead of it
    return /^\s*\{\s*"/.test(content) ? { text: t('planner.unreadable') } : undefined
  }
}

/**
 * Returns the text of a user's message as typed, without the assistant's question that `buildPrompt` has put before it.
 */
export const getUserText = ({ content }: StoredPlannerMessage) => content.replace(QUESTION_PREFIX, '')

function getPreviewText(message: StoredPlannerMessage) {
  if (isFromUser(message)) return getUserText(message)
  const answer = parseStoredAnswer(message.content)
  if (!answer) return message.content
  const title = (answer.itineraryData ?? answer.itinerary)?.title
  return (
    answer.guidanceMessage ??
    answer.text ??
    answer.content ??
    (title && t('planner.planFor', { title })) ??
    normalizeAssistantPayload(answer).presentation?.tour?.title ??
    t('assistant.tripPlan')
  )
}

/** Creates the list of conversations from their messages, most recent first. */
export function groupMessagesBySession(messages: readonly StoredPlannerMessage[]): PlannerSession[] {
  const groups = new Map<string, StoredPlannerMessage[]>()
  for (const message of messages) groups.set(getGroupId(message), [...(groups.get(getGroupId(message)) ?? []), message])
  return [...groups]
    .map(([groupId, group]) => {
      const sortedMessages = group.toSorted((a, b) => getMessageTime(a) - getMessageTime(b))
      const firstQuestion = sortedMessages.find(message => isFromUser(message) && getUserText(message).trim())
      return {
        groupId,
        title: firstQuestion ? truncate(getUserText(firstQuestion), 30) : t('planner.conversation'),
        preview: truncate(getPreviewText(sortedMessages.at(-1)!), 50),
        lastTime: getMessageTime(sortedMessages.at(-1)!),
        messageCount: sortedMessages.length,
      }
    })
    .sort((a, b) => b.lastTime - a.lastTime)
}

export function filterSessions(sessions: PlannerSession[], searchText: string) {
  return searchText.trim()
    ? sessions.filter(({ title, preview }) => matchesSearch(`${title}\n${preview}`, searchText))
    : sessions
}
