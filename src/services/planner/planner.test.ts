import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { assistantResponseSchema } from '@/api/tripPlan'
import { translator } from '@/locale/translator'
import { truncate } from '@/utils/text/words'
import { estimateItineraryDays, hashCode, normalizeAssistantPayload } from './answer'
import { groupMessagesBySession, filterSessions } from './sessions'
import { formatMessageTime, formatSessionTime, shouldShowTimeLabel } from './times'

const normalizeResponse = (data: object) => normalizeAssistantPayload(assistantResponseSchema(data)!)

test('recommended tours are shown first, and a plan is created from the itinerary if there is none', () => {
  const itinerary = {
    route: { destination: 'Dubai' },
    spots: [
      {
        name: 'Creek',
        dayRange: [1],
        location: { latitude: 25.2, longitude: 55.3 },
        weatherInfo: { weather: 'Sunny' },
      },
      { name: 'Creek', dayRange: [1, 2] },
      { name: 'Dunes', dayRange: [3] },
    ],
  }
  const { presentation } = normalizeResponse({ itineraryData: itinerary, recommendedProducts: [null, { name: 'A' }] })
  expect([presentation?.active, presentation?.tour?.title, presentation?.tour?.products.length]).toEqual([
    'tour',
    'Selected tours: Dubai',
    1,
  ])
  expect(presentation?.ai).toMatchObject({
    subtitle: '3 days',
    plan: {
      summary: 'Creek · Dunes',
      hasWeather: true,
      hasHalalOptions: false,
      mapPoints: [{ name: 'Creek', day: 1 }],
    },
  })

  const responseWithPlan = normalizeResponse({
    aiPlan: { available: true, plans: [{ name: 'Calm' }], selectionKey: 'mine' },
    tourRecommendations: { products: [] },
    recommendedProducts: [{ name: 'A' }],
    itinerary,
  })
  expect(responseWithPlan.presentation).toMatchObject({
    active: 'mine',
    tour: undefined,
    ai: { plan: { name: 'Calm', itinerary: { route: { destination: 'Dubai' } } } },
  })
  expect([
    normalizeResponse({ aiPlan: { available: false, plans: [{}] } }),
    normalizeResponse({ recommendedRestaurants: [{ name: 'Usta' }] }).text,
  ]).toEqual([{ text: 'No response', presentation: undefined, restaurants: [] }, ''])
})

test('the length of a trip is read from every field that can contain it, and hash codes are stable', () => {
  const getDays = (itinerary: object) => estimateItineraryDays(assistantResponseSchema({ itinerary })!.itinerary!)
  expect(
    [
      { days: [{}, {}] },
      { days: '4' },
      { days: [], route: { totalDays: 5 } },
      { spots: [{ dayRange: [1, 2] }, { dayRange: [2] }] },
      {},
    ].map(getDays),
  ).toEqual([2, 4, 5, 2, 1])
  expect([hashCode(''), hashCode('abc'), hashCode('Istanbul without hurry')]).toEqual([
    '0',
    '96354',
    expect.stringMatching(/^-?\d+$/),
  ])
})

test('messages are grouped by conversation and sorted by time', () => {
  const message = (group_id: string, createdAt: number, role: string, content: string) => ({
    group_id,
    createdAt,
    role,
    content,
  })
  const toStoredContent = (response: object) => JSON.stringify(response)
  const sessions = groupMessagesBySession([
    message('a', 1, 'USER', ''),
    message('a', 5, 'ASSISTANT', toStoredContent({ guidanceMessage: 'Kept without its reply' })),
    message('b', 4, 'ASSISTANT', toStoredContent({ data: { itineraryData: { title: 'Calm days' } } })),
    message('a', 2, 'USER', `${'x'.repeat(29)}😊 and more`),
    message('b', 1, 'ASSISTANT', '{broken'),
    message('a', 3, 'USER', 'Later'),
  ])
  expect(sessions.map(({ groupId, title, preview, messageCount }) => [groupId, title, preview, messageCount])).toEqual([
    ['a', `${'x'.repeat(29)}...`, 'Kept without its reply', 4],
    ['b', 'Conversation', 'Travel plan: Calm days', 2],
  ])
  expect([
    filterSessions(sessions, 'KEPT').length,
    filterSessions(sessions, ' ').length,
    filterSessions(sessions, 'reply ').length,
  ]).toEqual([1, 2, 0])
  expect([truncate('x'.repeat(30), 30).length, truncate('', 5)]).toEqual([30, ''])
})

const originalTimeZone = process.env.TZ
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(async () => {
  vi.useRealTimers()
  process.env.TZ = originalTimeZone
  await translator.setLocale('en')
})

test('times are formatted by calendar day and in the app’s language', async () => {
  process.env.TZ = 'Europe/Berlin'
  // daylight saving time started the night before
  vi.setSystemTime(new Date(2027, 2, 29, 0, 30))
  const at = (month: number, day: number, hour = 9, minute = 5, year = 2027) =>
    new Date(year, month - 1, day, hour, minute).getTime()
  const times = [
    at(3, 29, 0, 10),
    at(3, 28, 23, 20),
    at(3, 28, 23, 0),
    at(3, 23),
    at(3, 22),
    at(3, 30),
    at(12, 3, 9, 5, 2026),
  ]
  expect(times.map(formatMessageTime)).toEqual([
    '00:10',
    'Yesterday 23:20',
    'Yesterday 23:00',
    'Tuesday 09:05',
    '03-22 09:05',
    '03-30 09:05',
    '2026-12-03',
  ])
  vi.setSystemTime(new Date(2027, 2, 29, 20))
  const recent = [at(3, 29, 20), at(3, 29, 19, 30), at(3, 29), at(3, 28), at(3, 5), at(12, 3, 9, 5, 2026), 0]
  expect(recent.map(formatSessionTime)).toEqual([
    'Just now',
    '30m ago',
    '09:05 AM',
    'Yesterday',
    'Mar 5',
    'Dec 3, 2026',
    '',
  ])
  await translator.setLocale('zh-CN')
  expect([at(3, 28), at(3, 23)].map(formatMessageTime)).toEqual(['昨天 09:05', '星期二 09:05'])
  expect([
    shouldShowTimeLabel(undefined, undefined),
    shouldShowTimeLabel(299_999 + 1, 1),
    shouldShowTimeLabel(300_001, 1),
    shouldShowTimeLabel(undefined, 1),
  ]).toEqual([true, false, true, false])
})
