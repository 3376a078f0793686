import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getChatHistoryByGroup } from '@/api/chatHistory'
import { generateTripPlanAsync, pollTripPlanResult, saveItinerary, tripResult } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { getSavedTripId, saveTrip } from '@/services/planner/savedTrips'
import { useConversation } from './conversation'

vi.mock('@/api/chatHistory', async actual => ({ ...(await actual<object>()), getChatHistoryByGroup: vi.fn() }))
vi.mock('@/api/tripPlan', async actual => ({ ...(await actual<object>()), generateTripPlanAsync: vi.fn(), pollTripPlanResult: vi.fn(), saveItinerary: vi.fn() }))

const poll = vi.mocked(pollTripPlanResult)
const PENDING = { success: true, data: { status: 'PENDING' } }
const answer = (data: object) => ({ success: true, data: { answer: tripResult(data)! } })
const LOST = new Error('Network error')

let scope: EffectScope
let chat: ReturnType<typeof useConversation>
const last = () => chat.messages.at(-1)!
const ask = (text = 'Istanbul?') => {
  chat.input = text
  void chat.send()
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1e12 })
  for (const method of ['error', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  poll.mockReset().mockResolvedValue(PENDING)
  vi.mocked(generateTripPlanAsync).mockReset().mockResolvedValue('task')
  scope = effectScope()
  chat = scope.run(() => useConversation('group'))!
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('a question stands there at once; what is waited for says more as time goes by', async () => {
  ask('  Istanbul?  ')
  ask('Again?')
  expect(chat.messages.map(({ isOwn, content }) => [isOwn, content])).toEqual([
    [true, 'Istanbul?'],
    [undefined, t('planner.planning')],
  ])
  await vi.advanceTimersByTimeAsync(12_000)
  expect(last()).toMatchObject({ content: t('planner.checking'), waiting: { canCancel: true, showsCards: false } })
  await vi.advanceTimersByTimeAsync(48_000)
  expect(last()).toMatchObject({ content: t('planner.almostThere'), waiting: { canCancel: true, showsCards: true } })
  poll.mockResolvedValue(answer({ text: 'Go in May', suggestedQuestions: ['With whom?'] }))
  await vi.advanceTimersByTimeAsync(3000)
  expect(last()).toMatchObject({ content: 'Go in May', questions: ['With whom?'], waiting: undefined })
  expect([chat.turn, chat.messages.length, vi.mocked(generateTripPlanAsync).mock.calls.length]).toEqual([undefined, 2, 1])
})

test.each([
  ['two polls are lost', [LOST, LOST, PENDING, LOST, LOST, answer({ text: 'Here' })], 'Here'],
  ['three are lost', [LOST, LOST, LOST], t('planner.failed')],
  ['the service finds no answer', [{ success: true, data: { status: 'NOT_FOUND' } }], t('planner.failed')],
  ['the service refuses', [{ success: false, message: 'The model failed' }], t('planner.failed')],
  ['the service is busy for a moment', [{ success: false, message: 'Busy' }, answer({ text: 'Here' })], 'Here'],
  [
    'the service refuses as long as it works',
    Array(4)
      .fill({ success: false, message: 'Task failed to end yet', data: { status: 'PENDING' } })
      .concat(answer({ text: 'Here' })),
    'Here',
  ],
  [
    'the service is busy for long',
    Array(4)
      .fill({ success: false, message: 'Busy' })
      .concat(answer({ text: 'Here' })),
    'Here',
  ],
  ['the service says nothing known', [{ success: true }, answer({ text: 'Here' })], 'Here'],
])('when %s', async (_, replies, shown) => {
  for (const reply of replies) {
    if (reply instanceof Error) poll.mockRejectedValueOnce(reply)
    else poll.mockResolvedValueOnce(reply)
  }
  ask()
  await vi.advanceTimersByTimeAsync(3000 * replies.length)
  expect([last().content, poll.mock.calls.length]).toEqual([shown, replies.length])
  // after an error the question is back in the input
  expect(chat.input).toBe(shown === 'Here' ? '' : 'Istanbul?')
  // a question that follows immediately gets no time label
  expect(last().createdAt).toBe(Date.now() - 3000)
})

test('a phone that slept for long asks once more before it gives up', async () => {
  ask()
  await vi.advanceTimersByTimeAsync(1000)
  vi.setSystemTime(Date.now() + 3_600_000)
  poll.mockRejectedValueOnce(LOST).mockResolvedValueOnce(answer({ text: 'Ready long ago' }))
  await vi.advanceTimersByTimeAsync(6000)
  expect(last().content).toBe('Ready long ago')

  ask()
  await vi.advanceTimersByTimeAsync(183_000)
  expect([last().content, last().isError, chat.input]).toEqual([t('planner.tooLong'), undefined, 'Istanbul?'])
})

test('each turn has its own end: given up, left, or replaced by another conversation', async () => {
  vi.mocked(generateTripPlanAsync).mockImplementationOnce(
    (_, signal) => new Promise((_resolve, reject) => signal!.addEventListener('abort', () => reject(new DOMException('', 'AbortError')))),
  )
  ask('First')
  chat.cancel()
  expect([last().content, chat.turn]).toEqual([t('planner.cancelled'), undefined])
  ask('Second')
  await vi.advanceTimersByTimeAsync(0)
  expect([last().content, chat.turn !== undefined]).toEqual([t('planner.planning'), true])

  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [
      { role: 'ASSISTANT', content: JSON.stringify({ success: true, data: { text: 'Hello', recommendedProducts: [{ id: 1 }] } }), createdAt: 1e12 },
      { role: 'USER', content: '[Answering: "Who?"]\n\nWe two', createdAt: 9e11 },
    ],
  })
  await chat.open('other')
  const polls = poll.mock.calls.length
  poll.mockResolvedValue(answer({ text: 'Late' }))
  await vi.advanceTimersByTimeAsync(60_000)
  expect([chat.turn, poll.mock.calls.length]).toEqual([undefined, polls])
  expect(chat.messages.map(({ content, presentation }) => [content, presentation?.active])).toEqual([
    ['We two', undefined],
    ['Hello', 'tour'],
  ])

  ask('Third')
  expect(vi.mocked(generateTripPlanAsync).mock.lastCall![0]).toEqual({ prompt: 'Third', groupId: 'other' })
  scope.stop()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(poll).toHaveBeenCalledTimes(polls)
})

test('the next words answer the chosen question; a second tap drops it; a failure brings both back', async () => {
  poll.mockResolvedValueOnce(answer({ suggestedQuestions: ['With whom?'] }))
  ask()
  await vi.advanceTimersByTimeAsync(0)
  const { key } = last()
  chat.answer('With whom?', key)
  chat.answer('With whom?', key)
  expect(chat.answering).toBeUndefined()
  chat.answer('With whom?', key)
  vi.mocked(generateTripPlanAsync).mockRejectedValueOnce(LOST)
  ask('We two')
  expect([chat.messages.at(-2)!.content, chat.answering]).toEqual(['We two', undefined])
  await vi.advanceTimersByTimeAsync(0)
  expect(vi.mocked(generateTripPlanAsync).mock.lastCall![0].prompt).toBe('[Answering: "With whom?"]\n\nWe two')
  expect([last().reason, chat.input, chat.answering?.question]).toEqual(['Network error', 'We two', 'With whom?'])
})

test('the form of an answer that is on view is the one that is saved, and each is found again in what the service keeps', async () => {
  vi.mocked(saveItinerary).mockResolvedValueOnce(7).mockResolvedValueOnce(8)
  const data = {
    recommendedProducts: [{ id: 1, price: 1299 }, { productCode: 'B', price: '899.5 yuan' }, {}],
    itinerary: { title: 'Calm days', route: { totalDays: 5, budget: 3000 } },
  }
  poll.mockResolvedValueOnce(answer(data))
  ask()
  await vi.advanceTimersByTimeAsync(0)
  await saveTrip(last().presentation!)
  chat.show(last(), 'ai')
  expect(getSavedTripId(last().presentation!)).toBeUndefined()
  await saveTrip(last().presentation!)
  expect(vi.mocked(saveItinerary).mock.calls.map(([{ planType, planId, totalDays, budget }]) => [planType, planId, totalDays, budget])).toEqual([
    ['TOUR', '1_B', 3, 2198.5],
    ['AI', expect.stringMatching(/^ai--?\d+$/), 5, 3000],
  ])
  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({ list: [{ role: 'ASSISTANT', content: JSON.stringify({ success: true, data }) }] })
  await chat.open('group')
  const tours = getSavedTripId(last().presentation!)
  chat.show(last(), 'ai')
  expect([tours, getSavedTripId(last().presentation!)]).toEqual([7, 8])
})

const stored = (role: string, content: string, createdAt: number) => ({ role, content, createdAt })

test('an answer that was being written when the conversation was left is waited for, three minutes from its question on', async () => {
  const question = stored('USER', 'A week?', 1e12 - 20_000)
  const history = vi
    .mocked(getChatHistoryByGroup)
    .mockReset()
    .mockResolvedValue({ list: [question] })
  await chat.open('group')
  await vi.advanceTimersByTimeAsync(0)
  expect(last()).toMatchObject({ content: t('planner.checking'), waiting: { canCancel: true } })
  history.mockRejectedValueOnce(LOST).mockResolvedValueOnce({ list: [stored('ASSISTANT', '{"text":"Here"}', 1e12), question] })
  await vi.advanceTimersByTimeAsync(6000)
  expect([last().content, last().waiting, chat.turn, chat.messages.length]).toEqual(['Here', undefined, undefined, 2])

  history.mockResolvedValue({ list: [question] })
  await chat.open('group')
  await vi.advanceTimersByTimeAsync(180_000)
  expect([last().content, chat.turn]).toEqual([t('planner.tooLong'), undefined])
  const asked = history.mock.calls.length
  await vi.advanceTimersByTimeAsync(180_000)
  await chat.open('group')
  expect([last().content, history.mock.calls.length]).toEqual([t('planner.tooLong'), asked + 1])
})

test('an answer that was kept only in part is no text for anybody', async () => {
  vi.mocked(getChatHistoryByGroup).mockResolvedValueOnce({
    list: [stored('ASSISTANT', '{ "success": true, "data": { "text": "Her', 1), stored('ASSISTANT', '{Kadıköy} is near', 2)],
  })
  await chat.open('group')
  expect(chat.messages.map(({ content }) => content)).toEqual([t('planner.unreadable'), '{Kadıköy} is near'])
})
