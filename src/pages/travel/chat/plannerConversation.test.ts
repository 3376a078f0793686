import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getChatHistoryByGroup } from '@/api/chatHistory'
import { generateTripPlanAsync, pollTripPlanResult, saveItinerary, assistantResponseSchema } from '@/api/tripPlan'
import { t, translator } from '@/locale/translator'
import { getSavedTripId, saveTrip } from '@/services/planner/savedTrips'
import { RefusedError } from '@/utils/server/errors'
import { token, userId } from '@/utils/server/session'
import { clearUserData } from '@/utils/storage/personal'
import { deleteUserInput } from '@/utils/storage/userInput'
import { usePlannerConversation } from './plannerConversation'

vi.mock('@/api/chatHistory', async actual => ({ ...(await actual<object>()), getChatHistoryByGroup: vi.fn() }))
vi.mock('@/api/tripPlan', async actual => ({
  ...(await actual<object>()),
  generateTripPlanAsync: vi.fn(),
  pollTripPlanResult: vi.fn(),
  saveItinerary: vi.fn(),
}))

const poll = vi.mocked(pollTripPlanResult)
const PENDING = { success: true, data: { status: 'PENDING' } }
const createAnswer = (data: object) => ({ success: true, data: { answer: assistantResponseSchema(data)! } })
const NETWORK_ERROR = new Error('Network error')
const REFUSAL = new RefusedError('Busy')

let scope: EffectScope
let conversation: ReturnType<typeof usePlannerConversation>
const getLastMessage = () => conversation.messages.at(-1)!
const sendQuestion = (text = 'Istanbul?') => {
  conversation.input = text
  void conversation.send()
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1e12 })
  for (const method of ['error', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  poll.mockReset().mockResolvedValue(PENDING)
  vi.mocked(generateTripPlanAsync).mockReset().mockResolvedValue('task')
  token.value = 'token'
  scope = effectScope()
  conversation = scope.run(() => usePlannerConversation('group'))!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('shows the question immediately, and a progress message that changes until the answer arrives', async () => {
  sendQuestion('  Istanbul?  ')
  sendQuestion('Again?')
  expect(conversation.messages.map(({ isOwn, content }) => [isOwn, content])).toEqual([
    [true, 'Istanbul?'],
    [undefined, t('planner.planning')],
  ])
  await vi.advanceTimersByTimeAsync(12_000)
  expect(getLastMessage()).toMatchObject({
    content: t('planner.checking'),
    progress: { canCancel: true, hasSkeletonCards: false },
  })
  await vi.advanceTimersByTimeAsync(48_000)
  expect(getLastMessage()).toMatchObject({
    content: t('planner.almostThere'),
    progress: { canCancel: true, hasSkeletonCards: true },
  })
  poll.mockResolvedValue(createAnswer({ text: 'Go in May', suggestedQuestions: ['With whom?'] }))
  await vi.advanceTimersByTimeAsync(3000)
  expect(getLastMessage()).toMatchObject({ content: 'Go in May', questions: ['With whom?'], progress: undefined })
  expect([
    conversation.pendingRequest,
    conversation.messages.length,
    vi.mocked(generateTripPlanAsync).mock.calls.length,
  ]).toEqual([undefined, 2, 1])
})

test.each([
  [
    'polling continues while there is no connection',
    Array(4)
      .fill(NETWORK_ERROR)
      .concat(createAnswer({ text: 'Here' })),
    'Here',
  ],
  [
    'polling continues after two consecutive refusals',
    [REFUSAL, REFUSAL, PENDING, REFUSAL, REFUSAL, createAnswer({ text: 'Here' })],
    'Here',
  ],
  ['polling ends with an error after three consecutive refusals', [REFUSAL, REFUSAL, REFUSAL], t('planner.failed')],
  [
    'polling ends with an error if the server does not find the task',
    [{ success: true, data: { status: 'NOT_FOUND' } }],
    t('planner.failed'),
  ],
  [
    'polling ends with an error if the server reports a failure',
    [{ success: false, message: 'The model failed' }],
    t('planner.failed'),
  ],
  [
    'polling continues if the server is busy once',
    [{ success: false, message: 'Busy' }, createAnswer({ text: 'Here' })],
    'Here',
  ],
  [
    'polling continues if a pending task comes with `success: false`',
    Array(4)
      .fill({ success: false, message: 'Task failed to end yet', data: { status: 'PENDING' } })
      .concat(createAnswer({ text: 'Here' })),
    'Here',
  ],
  [
    'polling continues if the server is busy several times',
    Array(4)
      .fill({ success: false, message: 'Busy' })
      .concat(createAnswer({ text: 'Here' })),
    'Here',
  ],
  [
    'polling continues after a response without known fields',
    [{ success: true }, createAnswer({ text: 'Here' })],
    'Here',
  ],
])('%s', async (_, responses, expectedText) => {
  for (const response of responses) {
    if (response instanceof Error) poll.mockRejectedValueOnce(response)
    else poll.mockResolvedValueOnce(response)
  }
  sendQuestion()
  await vi.advanceTimersByTimeAsync(3000 * responses.length)
  expect([getLastMessage().content, poll.mock.calls.length]).toEqual([expectedText, responses.length])
  // after an error, the question is restored to the input
  expect(conversation.input).toBe(expectedText === 'Here' ? '' : 'Istanbul?')
  // the message has the time of the last response
  expect(getLastMessage().createdAt).toBe(Date.now() - 3000)
})

test('polls once more after the time limit, in case the phone was asleep', async () => {
  sendQuestion()
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 3_600_000)
  poll.mockRejectedValueOnce(NETWORK_ERROR).mockResolvedValueOnce(createAnswer({ text: 'Ready long ago' }))
  await vi.advanceTimersByTimeAsync(6000)
  expect(getLastMessage().content).toBe('Ready long ago')

  sendQuestion()
  await vi.advanceTimersByTimeAsync(183_000)
  expect([getLastMessage().content, getLastMessage().isError, conversation.input]).toEqual([
    t('planner.tooLong'),
    undefined,
    'Istanbul?',
  ])
})

test('if the session ends, polling continues after the next sign-in', async () => {
  sendQuestion()
  await vi.advanceTimersByTimeAsync(0)
  token.value = ''
  await vi.advanceTimersByTimeAsync(600_000)
  expect(poll).toHaveBeenCalledOnce()
  token.value = 'new token'
  poll.mockResolvedValueOnce(createAnswer({ text: 'Here' }))
  await vi.advanceTimersByTimeAsync(0)
  expect(getLastMessage().content).toBe('Here')
})

test('stops polling when the user cancels, opens another conversation or leaves the page', async () => {
  vi.mocked(generateTripPlanAsync).mockReturnValueOnce(new Promise(() => {}))
  sendQuestion('First')
  conversation.cancel()
  expect([getLastMessage().content, conversation.pendingRequest]).toEqual([t('planner.cancelled'), undefined])
  expect(vi.mocked(generateTripPlanAsync).mock.lastCall![1]!.aborted).toBe(true)
  sendQuestion('Second')
  await vi.advanceTimersByTimeAsync(0)
  expect([getLastMessage().content, conversation.pendingRequest !== undefined]).toEqual([t('planner.planning'), true])

  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [
      {
        role: 'ASSISTANT',
        content: JSON.stringify({ success: true, data: { text: 'Hello', recommendedProducts: [{ id: 1 }] } }),
        createdAt: 1e12,
      },
      { role: 'USER', content: '[Answering: "Who?"]\n\nWe two', createdAt: 9e11 },
    ],
  })
  await conversation.open('other')
  const pollCount = poll.mock.calls.length
  poll.mockResolvedValue(createAnswer({ text: 'Late' }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect([conversation.pendingRequest, poll.mock.calls.length]).toEqual([undefined, pollCount])
  expect(conversation.messages.map(({ content, presentation }) => [content, presentation?.active])).toEqual([
    ['We two', undefined],
    ['Hello', 'tour'],
  ])

  sendQuestion('Third')
  const [question, signal] = vi.mocked(generateTripPlanAsync).mock.lastCall!
  expect(question).toEqual({ prompt: 'Third', groupId: 'other' })
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  // the question itself must arrive
  expect([poll.mock.calls.length, signal!.aborted]).toEqual([pollCount, false])
})

test('a question that fails after the user has left returns to the input, one that has arrived does not', async () => {
  vi.mocked(generateTripPlanAsync).mockImplementationOnce(async () => {
    scope.stop()
    throw NETWORK_ERROR
  })
  conversation.input = 'Istanbul?'
  await conversation.send()
  expect(conversation.input).toBe('Istanbul?')

  scope = effectScope()
  conversation = scope.run(() => usePlannerConversation('group'))!
  poll.mockImplementationOnce(async () => {
    scope.stop()
    return PENDING
  })
  conversation.input = 'Istanbul?'
  await conversation.send()
  expect(conversation.input).toBe('')
})

test('the next message answers the selected question, and a failure restores the question and the input', async () => {
  poll.mockResolvedValueOnce(createAnswer({ suggestedQuestions: ['With whom?'] }))
  sendQuestion()
  await vi.advanceTimersByTimeAsync(0)
  const { key } = getLastMessage()
  conversation.toggleQuestion('With whom?', key)
  conversation.toggleQuestion('With whom?', key)
  expect(conversation.selectedQuestion).toBeUndefined()
  conversation.toggleQuestion('With whom?', key)
  vi.mocked(generateTripPlanAsync).mockRejectedValueOnce(NETWORK_ERROR)
  sendQuestion('We two')
  expect([conversation.messages.at(-2)!.content, conversation.selectedQuestion]).toEqual(['We two', undefined])
  await vi.advanceTimersByTimeAsync(0)
  expect(vi.mocked(generateTripPlanAsync).mock.lastCall![0].prompt).toBe('[Answering: "With whom?"]\n\nWe two')
  expect([getLastMessage().reason, conversation.input, conversation.selectedQuestion?.question]).toEqual([
    'Network error',
    'We two',
    'With whom?',
  ])
})

test('saves the displayed variant, and recognizes saved variants when the conversation is loaded again', async () => {
  userId.value = 1
  vi.mocked(saveItinerary).mockResolvedValueOnce(7).mockResolvedValueOnce(8)
  const data = {
    recommendedProducts: [{ id: 1, price: 1299 }, { productCode: 'B', price: '899.5 yuan' }, {}],
    itinerary: { title: 'Calm days', route: { totalDays: 5, budget: 3000 } },
  }
  poll.mockResolvedValueOnce(createAnswer(data))
  sendQuestion()
  await vi.advanceTimersByTimeAsync(0)
  await saveTrip(getLastMessage().presentation!)
  conversation.selectVariant(getLastMessage(), 'ai')
  expect(getSavedTripId(getLastMessage().presentation!)).toBeUndefined()
  await saveTrip(getLastMessage().presentation!)
  expect(
    vi
      .mocked(saveItinerary)
      .mock.calls.map(([{ planType, planId, totalDays, budget }]) => [planType, planId, totalDays, budget]),
  ).toEqual([
    ['TOUR', '1_B', 3, 2198.5],
    ['AI', expect.stringMatching(/^ai--?\d+$/), 5, 3000],
  ])
  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [{ role: 'ASSISTANT', content: JSON.stringify({ success: true, data }) }],
  })
  // also in another language, which the default title of the tours is in
  await translator.setLocale('de')
  await conversation.open('group')
  await translator.setLocale('en')
  const savedToursId = getSavedTripId(getLastMessage().presentation!)
  conversation.selectVariant(getLastMessage(), 'ai')
  expect([savedToursId, getSavedTripId(getLastMessage().presentation!)]).toEqual([7, 8])

  // after signing out and in again
  clearUserData()
  userId.value = 2
  expect(getSavedTripId(getLastMessage().presentation!)).toBeUndefined()
  userId.value = 1
  expect(getSavedTripId(getLastMessage().presentation!)).toBe(8)
  deleteUserInput('1')
  expect(getSavedTripId(getLastMessage().presentation!)).toBeUndefined()
})

const createStoredMessage = (role: string, content: string, createdAt: number) => ({ role, content, createdAt })

test('when a conversation is opened, waits for a pending answer until three minutes after the question', async () => {
  const question = createStoredMessage('USER', 'A week?', 1e12 - 20_000)
  const history = vi
    .mocked(getChatHistoryByGroup)
    .mockReset()
    .mockResolvedValue({ list: [question] })
  await conversation.open('group')
  await vi.advanceTimersByTimeAsync(0)
  expect(getLastMessage()).toMatchObject({ content: t('planner.checking'), progress: { canCancel: true } })
  history
    .mockRejectedValueOnce(NETWORK_ERROR)
    .mockResolvedValueOnce({ list: [createStoredMessage('ASSISTANT', '{"text":"Here"}', 1e12), question] })
  await vi.advanceTimersByTimeAsync(6000)
  expect([
    getLastMessage().content,
    getLastMessage().progress,
    conversation.pendingRequest,
    conversation.messages.length,
  ]).toEqual(['Here', undefined, undefined, 2])

  history.mockResolvedValue({ list: [question] })
  await conversation.open('group')
  await vi.advanceTimersByTimeAsync(180_000)
  expect([getLastMessage().content, conversation.pendingRequest]).toEqual([t('planner.tooLong'), undefined])
  const requestCount = history.mock.calls.length
  await vi.advanceTimersByTimeAsync(180_000)
  await conversation.open('group')
  expect([getLastMessage().content, history.mock.calls.length]).toEqual([t('planner.tooLong'), requestCount + 1])
})

test('if newer messages may be missing from a long conversation, none of them is shown as the answer', async () => {
  vi.mocked(generateTripPlanAsync).mockResolvedValueOnce(undefined)
  const question = createStoredMessage('USER', 'Istanbul?', 1e12)
  vi.mocked(getChatHistoryByGroup)
    .mockReset()
    .mockResolvedValue({ list: [question], last: false })
  sendQuestion()
  await vi.advanceTimersByTimeAsync(200_000)
  expect([getLastMessage().content, conversation.input]).toEqual([t('planner.tooLong'), 'Istanbul?'])
})

test('a question that had arrived before a newer one gets its own answer', async () => {
  vi.mocked(generateTripPlanAsync).mockResolvedValueOnce(undefined)
  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [
      createStoredMessage('USER', 'Istanbul?', 1),
      createStoredMessage('ASSISTANT', '{"text":"By ferry"}', 2),
      createStoredMessage('USER', 'Dubai?', 3),
      createStoredMessage('ASSISTANT', '{"text":"By metro"}', 4),
    ],
  })
  sendQuestion()
  await vi.advanceTimersByTimeAsync(3000)
  expect(getLastMessage().content).toBe('By ferry')
})

test('does not show a truncated answer as text', async () => {
  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [
      createStoredMessage('ASSISTANT', '{ "success": true, "data": { "text": "Her', 1),
      createStoredMessage('ASSISTANT', '{Kadıköy} is near', 2),
    ],
  })
  await conversation.open('group')
  expect(conversation.messages.map(({ content }) => content)).toEqual([t('planner.unreadable'), '{Kadıköy} is near'])
})
