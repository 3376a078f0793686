import type { StoredMessage } from '@/api/chatHistory'
import { tripResult } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { matchesSearch } from '@/utils/text/search'
import { truncate } from '@/utils/text/words'
import { normalizeAssistantPayload } from './answer'

/** A conversation with the assistant, summarized from the messages loaded so far. */
export interface PlannerSession {
  groupId: string
  title: string
  preview: string
  lastTime: number
  messageCount: number
}

const QUESTION_PREFIX = /^\[Answering: "[^]*?"\]\n\n/

/** Adds the assistant's question to the text if the user is answering one. */
export const buildPrompt = (text: string, question?: string) => (question ? `[Answering: "${question}"]\n\n${text}` : text)

export const getGroupId = ({ group_id, groupId }: StoredMessage) => group_id ?? groupId ?? 'default'
export const getMessageTime = ({ created_at, createdAt }: StoredMessage) => created_at ?? createdAt ?? 0
export const isFromUser = ({ role }: StoredMessage) => role.toUpperCase() !== 'ASSISTANT'

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** The history contains answers as the complete response, as its `data` only, or as plain text. Returns undefined for plain text. */
export function parseStoredAnswer(content: string) {
  if (!content.trimStart().startsWith('{')) return undefined
  try {
    const stored: unknown = JSON.parse(content)
    return tripResult(isRecord(stored) && isRecord(stored.data) ? stored.data : stored)
  } catch {
    // truncated JSON must not be shown as text
    return /^\s*\{\s*"/.test(content) ? { text: t('planner.unreadable') } : undefined
  }
}

export const getTypedText = ({ content }: StoredMessage) => content.replace(QUESTION_PREFIX, '')

function getPreviewText(message: StoredMessage) {
  if (isFromUser(message)) return getTypedText(message)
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

/** Groups messages into conversations, most recent first. */
export function groupMessagesBySession(messages: readonly StoredMessage[]): PlannerSession[] {
  const groups = new Map<string, StoredMessage[]>()
  for (const message of messages) groups.set(getGroupId(message), [...(groups.get(getGroupId(message)) ?? []), message])
  return [...groups]
    .map(([groupId, group]) => {
      const inOrder = group.toSorted((a, b) => getMessageTime(a) - getMessageTime(b))
      const first = inOrder.find(message => isFromUser(message) && getTypedText(message).trim())
      return {
        groupId,
        title: first ? truncate(getTypedText(first), 30) : t('planner.conversation'),
        preview: truncate(getPreviewText(inOrder.at(-1)!), 50),
        lastTime: getMessageTime(inOrder.at(-1)!),
        messageCount: inOrder.length,
      }
    })
    .sort((a, b) => b.lastTime - a.lastTime)
}

export function filterSessions(sessions: PlannerSession[], wanted: string) {
  return wanted.trim() ? sessions.filter(({ title, preview }) => matchesSearch(`${title}\n${preview}`, wanted)) : sessions
}
