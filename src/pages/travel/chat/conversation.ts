import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { getChatHistoryByGroup, type StoredMessage } from '@/api/chatHistory'
import { generateTripPlanAsync, pollTripPlanResult, type PlannerRestaurant, type TripResult } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { normalizeAssistantPayload, type Presentation } from '@/services/planner/answer'
import { isFromUser, buildPrompt, parseStoredAnswer, getMessageTime, getTypedText } from '@/services/planner/sessions'
import { markSessionsChanged } from '@/services/planner/usePlannerSessions'
import { useTimers } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'
import { getErrorMessage, isAborted } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'

/** One row of the conversation. */
export interface PlannerMessage {
  key: string
  isOwn?: boolean
  content: string
  createdAt?: number
  /** Set while the answer is pending. */
  waiting?: { canCancel: boolean; showsCards: boolean }
  isError?: boolean
  /** Details shown below an error. */
  reason?: string
  presentation?: Presentation
  restaurants?: PlannerRestaurant[]
  /** Follow-up questions of the assistant. */
  questions?: string[]
}

const POLL_INTERVAL_MS = 3000
const POLL_TIMEOUT_MS = 180_000
/** Number of consecutive polls that may fail: the server continues to work on the answer. */
const MAX_POLL_FAILURES = 2
const CANCEL_DELAY_MS = 12_000
const CARDS_DELAY_MS = 60_000

/** The server reported that the task failed. */
class TaskFailedError extends Error {}

export const newGroupId = () => `chat_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`

let lastKey = 0
const newKey = () => `message-${++lastKey}`

const fromAnswer = (result: TripResult, createdAt: number): Omit<PlannerMessage, 'key'> => {
  const { text, ...shown } = normalizeAssistantPayload(result)
  return { content: text, ...shown, createdAt }
}

function fromStored(message: StoredMessage): Omit<PlannerMessage, 'key'> {
  const createdAt = getMessageTime(message) || undefined
  if (isFromUser(message)) return { isOwn: true, content: getTypedText(message), createdAt }
  const result = parseStoredAnswer(message.content)
  return result ? fromAnswer(result, createdAt ?? 0) : { content: message.content, createdAt }
}

/** Returns the stored messages, oldest first. `open` is the last question if it is unanswered. */
async function fetchStored(groupId: string, signal?: AbortSignal) {
  const { list, last: isAll = true } = await getChatHistoryByGroup(groupId, { page: 0, size: 100 }, signal)
  const storedMessages = list.toSorted((a, b) => getMessageTime(a) - getMessageTime(b))
  const last = storedMessages.at(-1)
  return { storedMessages, last, open: isAll && last && isFromUser(last) ? last : undefined }
}

/** A conversation with the travel assistant, with one pending question at a time. `input` is the text being typed. */
export function useConversation(groupId: string, input = ref('')) {
  const { after } = useTimers()
  const group = ref(groupId)
  const messages = shallowRef<PlannerMessage[]>([])
  /** The follow-up question that the next message answers, and the key of the message that contains it. */
  const answering = shallowRef<{ question: string; key: string }>()
  /** The pending request, and the key of the row that shows its progress. */
  const turn = shallowRef<{ key: string; call: AbortController }>()

  const change = (key: string, now: Partial<PlannerMessage>) => (messages.value = messages.value.map(message => (message.key === key ? { ...message, ...now } : message)))
  /** Replaces a progress row with the answer or an error. */
  const replaceProgress = (key: string, message: Omit<PlannerMessage, 'key'>) => change(key, { waiting: undefined, createdAt: getServerTime(), ...message })

  /** Aborts the pending request, if any. */
  function endTurn() {
    turn.value?.call.abort()
    turn.value = undefined
  }
  onScopeDispose(endTurn)

  const pause = (ms = POLL_INTERVAL_MS) => new Promise<void>(resolve => after(ms, resolve))

  /** Returns the answer, or undefined after `POLL_TIMEOUT_MS`. Polls once more after the limit, in case the device was asleep. */
  async function poll(taskId: Id, signal: AbortSignal) {
    const start = performance.now()
    for (let failures = 0; !signal.aborted; await pause()) {
      const isLast = performance.now() - start >= POLL_TIMEOUT_MS
      try {
        const { success, message, data } = await pollTripPlanResult(taskId, signal)
        // a pending task can come with `success: false`
        if (data?.status !== 'PENDING') {
          if (/^(ERROR|NOT_FOUND|RESULT_PARSE_ERROR)$/.test(data?.status ?? '')) throw new TaskFailedError()
          if (success !== false && data?.answer) return { ...fromAnswer(data.answer, getServerTime()), questions: data.answer.suggestedQuestions }
          if (success === false && (!message || /Cancelled|failed/.test(message))) throw new TaskFailedError(message)
        }
        failures = 0
        if (isLast) return undefined
      } catch (error) {
        if (error instanceof TaskFailedError || isAborted(error) || ++failures > MAX_POLL_FAILURES) throw error
        console.warn('[Planner] Asked again after:', error)
      }
    }
    return undefined
  }

  /** Polls the stored conversation instead, for a question without a task id. */
  async function pollStored(askedAt: number, signal: AbortSignal) {
    const age = () => getServerTime() - askedAt
    while (age() < POLL_TIMEOUT_MS) {
      // poll less and less often, because each response contains the whole conversation
      await pause(Math.max(POLL_INTERVAL_MS, age() / 10))
      if (signal.aborted) return undefined
      const now = await fetchStored(group.value, signal).catch(() => undefined)
      if (now?.last && !now.open) return fromStored(now.last)
    }
    return undefined
  }

  /** Adds a progress row whose text changes over time. `age` is the time since the question was sent, in milliseconds. */
  function addProgressRow(age = 0) {
    const call = new AbortController()
    const key = newKey()
    const updateAfter = (ms: number, waiting: PlannerMessage['waiting'], content: string) => after(ms - age, () => call.signal.aborted || change(key, { waiting, content }))
    turn.value = { key, call }
    messages.value = [...messages.value, { key, content: t('planner.planning'), waiting: { canCancel: false, showsCards: false } }]
    const timers = [
      updateAfter(CANCEL_DELAY_MS, { canCancel: true, showsCards: false }, t('planner.checking')),
      updateAfter(CARDS_DELAY_MS, { canCancel: true, showsCards: true }, t('planner.almostThere')),
    ]
    return {
      key,
      signal: call.signal,
      stop() {
        timers.forEach(stop => stop())
        if (turn.value?.key === key) turn.value = undefined
      },
    }
  }

  async function send() {
    const text = input.value.trim()
    if (!text || turn.value) return
    const answeredQuestion = answering.value
    input.value = ''
    answering.value = undefined
    messages.value = [...messages.value, { key: newKey(), isOwn: true, content: text, createdAt: getServerTime() }]
    const { key, signal, stop } = addProgressRow()

    /** Puts the question back into the input, so that it can be sent again. */
    const restoreInput = () => {
      if (input.value) return
      input.value = text
      answering.value ??= answeredQuestion
    }
    try {
      const taskId = await generateTripPlanAsync({ prompt: buildPrompt(text, answeredQuestion?.question), groupId: group.value }, signal)
      markSessionsChanged()
      const answer = taskId === undefined ? await pollStored(getServerTime(), signal) : await poll(taskId, signal)
      if (signal.aborted) return
      if (answer) replaceProgress(key, answer)
      else {
        replaceProgress(key, { content: t('planner.tooLong') })
        restoreInput()
      }
    } catch (error) {
      if (signal.aborted) return
      console.error('[Planner] Send message failed:', error)
      // the request was aborted by signing out
      if (isAborted(error)) replaceProgress(key, { content: t('planner.cancelled') })
      else replaceProgress(key, { content: t('planner.failed'), isError: true, reason: error instanceof TaskFailedError ? error.message : getErrorMessage(error) })
      restoreInput()
    } finally {
      stop()
    }
  }

  /** Waits for the answer to a question that was pending when the conversation was left. */
  async function awaitStoredAnswer(question: StoredMessage) {
    const askedAt = Math.min(getMessageTime(question) || Infinity, getServerTime())
    const { key, signal, stop } = addProgressRow(getServerTime() - askedAt)
    const answer = await pollStored(askedAt, signal)
    if (signal.aborted) return
    if (answer) markSessionsChanged()
    replaceProgress(key, answer ?? { content: t('planner.tooLong'), createdAt: askedAt + POLL_TIMEOUT_MS })
    stop()
  }

  return reactive({
    groupId: group,
    messages,
    input,
    answering,
    turn,
    send,

    cancel() {
      const key = turn.value?.key
      endTurn()
      if (key) replaceProgress(key, { content: t('planner.cancelled') })
    },

    /** Selects a follow-up question to answer, or deselects it. */
    answer(question: string, key: string) {
      const isChosen = answering.value?.question === question && answering.value.key === key
      answering.value = isChosen ? undefined : { question, key }
    },

    show: ({ key, presentation }: PlannerMessage, active: string) => change(key, { presentation: { ...presentation!, active } }),

    /** Replaces this conversation with another one. */
    async open(id: string, signal?: AbortSignal) {
      const { storedMessages, open } = await fetchStored(id, signal)
      endTurn()
      answering.value = undefined
      group.value = id
      messages.value = storedMessages.map(message => ({ key: newKey(), ...fromStored(message) }))
      if (open) void awaitStoredAnswer(open)
    },
  })
}

export type PlannerConversation = ReturnType<typeof useConversation>
