import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { getChatHistoryByGroup, type StoredPlannerMessage } from '@/api/chatHistory'
import {
  generateTripPlanAsync,
  pollTripPlanResult,
  type PlannerRestaurant,
  type AssistantResponse,
} from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { normalizeAssistantPayload, type AnswerPresentation } from '@/services/planner/answer'
import { isFromUser, buildPrompt, parseStoredAnswer, getMessageTime, getUserText } from '@/services/planner/sessions'
import { markSessionsChanged } from '@/services/planner/usePlannerSessions'
import { useTimers } from '@/utils/screen/page'
import { waitUntil } from '@/utils/screen/wait'
import { getServerTime } from '@/utils/server/clock'
import { getErrorMessage, isAborted, isRefused } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { checkLogin } from '@/utils/server/session'

/** A message of the conversation with the travel assistant, as displayed. */
export interface PlannerMessage {
  key: string
  isOwn?: boolean
  content: string
  createdAt?: number
  /** Set while the answer is pending; `content` is the progress text then. */
  progress?: { canCancel: boolean; hasSkeletonCards: boolean }
  isError?: boolean
  /** Details shown below an error. */
  reason?: string
  /** The tours and the trip plan that the answer contains. */
  presentation?: AnswerPresentation
  restaurants?: PlannerRestaurant[]
  /** Follow-up questions of the assistant. */
  questions?: string[]
}

const POLL_INTERVAL_MS = 3000
const POLL_TIMEOUT_MS = 180_000
/** Number of consecutive polls that the server may refuse, or that may get no response after the time limit. */
const MAX_POLL_FAILURES = 2
/** How long an answer must be pending before a cancel button appears, and before skeleton cards do. */
const CANCEL_BUTTON_DELAY_MS = 12_000
const SKELETON_CARDS_DELAY_MS = 60_000

/** Thrown when the server reports that it could not create an answer. */
class TaskFailedError extends Error {}

/** Returns a new conversation id. */
export const createGroupId = () => `chat_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`

let messageCount = 0
const createMessageKey = () => `message-${++messageCount}`

function toAnswerMessage(result: AssistantResponse, createdAt: number): Omit<PlannerMessage, 'key'> {
  const { text, ...answer } = normalizeAssistantPayload(result)
  return { content: text, ...answer, createdAt }
}

/** Converts a message that was loaded from the server's chat history. */
function toPlannerMessage(message: StoredPlannerMessage): Omit<PlannerMessage, 'key'> {
  const createdAt = getMessageTime(message) || undefined
  if (isFromUser(message)) return { isOwn: true, content: getUserText(message), createdAt }
  const result = parseStoredAnswer(message.content)
  return result ? toAnswerMessage(result, createdAt ?? 0) : { content: message.content, createdAt }
}

/** Loads up to 100 messages of a conversation, oldest first. `last` is undefined if there may be newer ones. */
async function fetchConversation(groupId: string, signal?: AbortSignal) {
  const { list, last: isComplete = true } = await getChatHistoryByGroup(groupId, { page: 0, size: 100 }, signal)
  const storedMessages = list.toSorted((a, b) => getMessageTime(a) - getMessageTime(b))
  return { storedMessages, last: isComplete ? storedMessages.at(-1) : undefined }
}

/**
 * A conversation with the travel assistant. Only one question can be pending at a time.
 * @param initialGroupId the id of the conversation
 * @param input the text that the user is typing
 */
export function usePlannerConversation(initialGroupId: string, input = ref('')) {
  const { after } = useTimers()
  const groupId = ref(initialGroupId)
  const messages = shallowRef<PlannerMessage[]>([])
  /** The assistant's follow-up question that the user is answering, and the key of the message that contains it. */
  const selectedQuestion = shallowRef<{ question: string; key: string }>()
  /**
   * The request whose answer is pending, and the key of the message that shows its progress. `submission` is aborted
   * only if the user cancels: the question must arrive even if they leave the page or open another conversation.
   */
  const pendingRequest = shallowRef<{ key: string; controller: AbortController; submission: AbortController }>()

  const updateMessage = (key: string, changes: Partial<PlannerMessage>) =>
    (messages.value = messages.value.map(message => (message.key === key ? { ...message, ...changes } : message)))
  /** Replaces a progress message with the answer or an error. */
  const replaceProgress = (key: string, message: Omit<PlannerMessage, 'key'>) =>
    updateMessage(key, { progress: undefined, createdAt: getServerTime(), ...message })

  function abortPendingRequest() {
    pendingRequest.value?.controller.abort()
    pendingRequest.value = undefined
  }
  onScopeDispose(abortPendingRequest)

  /** Waits until the next poll, and until the user is signed in. Ends at once when the request is aborted. */
  async function waitBeforePoll(signal: AbortSignal, ms = POLL_INTERVAL_MS) {
    const isDue = ref(false)
    after(ms, () => (isDue.value = true))
    await waitUntil(() => pendingRequest.value?.controller.signal !== signal || (isDue.value && checkLogin()))
  }

  /**
   * Polls until the answer is ready. Returns undefined if it is not ready after `POLL_TIMEOUT_MS`. The last poll is
   * always made after that time, because the answer may have become ready while the phone was asleep.
   */
  async function pollAnswer(taskId: Id, signal: AbortSignal) {
    const start = performance.now()
    for (let failures = 0; !signal.aborted; await waitBeforePoll(signal)) {
      const isLast = performance.now() - start >= POLL_TIMEOUT_MS
      try {
        const { success, message, data } = await pollTripPlanResult(taskId, signal)
        // a pending task can come with `success: false`
        if (data?.status !== 'PENDING') {
          if (/^(ERROR|NOT_FOUND|RESULT_PARSE_ERROR)$/.test(data?.status ?? '')) throw new TaskFailedError()
          if (success !== false && data?.answer)
            return { ...toAnswerMessage(data.answer, getServerTime()), questions: data.answer.suggestedQuestions }
          if (success === false && (!message || /cancelled|failed/i.test(message))) throw new TaskFailedError(message)
        }
        failures = 0
        if (isLast) return undefined
      } catch (error) {
        if (error instanceof TaskFailedError || isAborted(error)) throw error
        // a lost connection says nothing about the answer, on which the server continues to work
        if ((isLast || isRefused(error)) && ++failures > MAX_POLL_FAILURES) throw error
        console.warn('[Planner] Poll failed, trying again:', error)
      }
    }
    return undefined
  }

  /**
   * For a question whose task id is unknown: reloads the conversation until an answer follows the question, which may
   * not be the last one. Returns undefined once the question is older than `POLL_TIMEOUT_MS`.
   */
  async function pollConversation(prompt: string, askedAt: number, signal: AbortSignal) {
    const getAge = () => getServerTime() - askedAt
    while (getAge() < POLL_TIMEOUT_MS) {
      // poll less and less often, because each response contains the whole conversation
      await waitBeforePoll(signal, Math.max(POLL_INTERVAL_MS, getAge() / 10))
      if (signal.aborted) return undefined
      const { storedMessages } = await fetchConversation(groupId.value, signal).catch(() => ({ storedMessages: [] }))
      const index = storedMessages.findLastIndex(message => isFromUser(message) && message.content === prompt)
      const answer = index < 0 ? undefined : storedMessages[index + 1]
      if (answer && !isFromUser(answer)) return toPlannerMessage(answer)
    }
    return undefined
  }

  /** Adds a progress message, whose text changes over time. `ageMs` is the time since the question was sent. */
  function addProgressMessage(ageMs = 0) {
    const [controller, submission] = [new AbortController(), new AbortController()]
    const key = createMessageKey()
    const updateAfter = (ms: number, progress: PlannerMessage['progress'], content: string) =>
      after(ms - ageMs, () => controller.signal.aborted || updateMessage(key, { progress, content }))
    pendingRequest.value = { key, controller, submission }
    messages.value = [
      ...messages.value,
      { key, content: t('planner.planning'), progress: { canCancel: false, hasSkeletonCards: false } },
    ]
    const cancelTimers = [
      updateAfter(CANCEL_BUTTON_DELAY_MS, { canCancel: true, hasSkeletonCards: false }, t('planner.checking')),
      updateAfter(SKELETON_CARDS_DELAY_MS, { canCancel: true, hasSkeletonCards: true }, t('planner.almostThere')),
    ]
    return {
      key,
      signal: controller.signal,
      submissionSignal: submission.signal,
      /** Call when the answer has arrived or failed. */
      finish() {
        cancelTimers.forEach(cancelTimer => cancelTimer())
        if (pendingRequest.value?.key === key) pendingRequest.value = undefined
        markSessionsChanged()
      },
    }
  }

  async function send() {
    const text = input.value.trim()
    if (!text || pendingRequest.value) return
    const answeredQuestion = selectedQuestion.value
    input.value = ''
    selectedQuestion.value = undefined
    messages.value = [
      ...messages.value,
      { key: createMessageKey(), isOwn: true, content: text, createdAt: getServerTime() },
    ]
    const { key, signal, submissionSignal, finish } = addProgressMessage()

    /** Puts the question back into the input, so that it can be sent again. */
    const restoreInput = () => {
      if (input.value) return
      input.value = text
      // after `signal` was aborted, another conversation may be open
      if (!signal.aborted) selectedQuestion.value ??= answeredQuestion
    }
    try {
      const prompt = buildPrompt(text, answeredQuestion?.question)
      const taskId = await generateTripPlanAsync({ prompt, groupId: groupId.value }, submissionSignal)
      markSessionsChanged()
      const answer =
        taskId === undefined
          ? await pollConversation(prompt, getServerTime(), signal)
          : await pollAnswer(taskId, signal)
      if (signal.aborted) return
      if (answer) replaceProgress(key, answer)
      else {
        replaceProgress(key, { content: t('planner.tooLong') })
        restoreInput()
      }
    } catch (error) {
      // cancelled, or the question has arrived and the user has left
      if (submissionSignal.aborted || (signal.aborted && isAborted(error))) return
      restoreInput()
      if (signal.aborted) return
      console.error('[Planner] Send message failed:', error)
      // the request was aborted because another user has signed in
      if (isAborted(error)) replaceProgress(key, { content: t('planner.cancelled') })
      else
        replaceProgress(key, {
          content: t('planner.failed'),
          isError: true,
          reason: error instanceof TaskFailedError ? error.message : getErrorMessage(error),
        })
    } finally {
      finish()
    }
  }

  /** Waits for the answer to a question that had none yet when the conversation was loaded. */
  async function waitForPendingAnswer(question: StoredPlannerMessage) {
    const askedAt = Math.min(getMessageTime(question) || Infinity, getServerTime())
    const { key, signal, finish } = addProgressMessage(getServerTime() - askedAt)
    const answer = await pollConversation(question.content, askedAt, signal)
    if (signal.aborted) return
    replaceProgress(key, answer ?? { content: t('planner.tooLong'), createdAt: askedAt + POLL_TIMEOUT_MS })
    finish()
  }

  return reactive({
    groupId,
    messages,
    input,
    selectedQuestion,
    pendingRequest,
    send,

    cancel() {
      const request = pendingRequest.value
      request?.submission.abort()
      abortPendingRequest()
      if (request) replaceProgress(request.key, { content: t('planner.cancelled') })
    },

    /**
     * Selects a follow-up question, which the next message answers, or deselects it. `key` is the key of the message
     * that contains the question.
     */
    toggleQuestion(question: string, key: string) {
      const isSelected = selectedQuestion.value?.question === question && selectedQuestion.value.key === key
      selectedQuestion.value = isSelected ? undefined : { question, key }
    },

    /** Shows the tours or the trip plan of an answer, by the key of the variant. */
    selectVariant: ({ key, presentation }: PlannerMessage, active: string) =>
      updateMessage(key, { presentation: { ...presentation!, active } }),

    /** Replaces this conversation with another one. */
    async open(id: string, signal?: AbortSignal) {
      const { storedMessages, last } = await fetchConversation(id, signal)
      abortPendingRequest()
      selectedQuestion.value = undefined
      groupId.value = id
      messages.value = storedMessages.map(message => ({ key: createMessageKey(), ...toPlannerMessage(message) }))
      if (last && isFromUser(last)) void waitForPendingAnswer(last)
    },
  })
}

export type PlannerConversation = ReturnType<typeof usePlannerConversation>
