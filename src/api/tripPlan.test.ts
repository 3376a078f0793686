import { expect, test, vi } from 'vitest'
import { send } from '@/platform/http'
import { aiTravelConfig } from '@/utils/server/aiTravelConfig'
import { deleteChatHistory, getChatHistory } from './chatHistory'
import { generateTripPlanAsync, getTripPlan, pollTripPlanResult, saveItinerary } from './tripPlan'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
const mockResponse = (body: unknown) => void vi.mocked(send).mockResolvedValue({ status: 200, body })

test('the task that a question became is known by either id', async () => {
  mockResponse({ taskId: 1, data: { taskId: 2 } })
  expect(await generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).toBe(2)
  mockResponse({ taskId: 1 })
  expect(await generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).toBe(1)
  mockResponse({ success: true, data: {} })
  await expect(generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).rejects.toThrow('taskId')
})

test.each([
  ['still thinking', { status: 'PENDING', text: 'soon' }, { status: 'PENDING' }],
  ['an answer of a text alone', { text: '<p>Hello</p><p>there &amp; back</p>' }, { answer: { text: 'Hello\nthere & back' } }],
  ['an answer of a bare intent', { itineraryIntent: null }, { answer: {} }],
  ['nothing known', { other: 1 }, undefined],
  ['nothing', null, undefined],
])('a result can be %s', async (_, data, read) => {
  mockResponse({ success: true, data })
  const reply = await pollTripPlanResult(1)
  if (read) expect(reply.data).toMatchObject(read)
  else expect(reply.data).toBeUndefined()
})

test('half a plan keeps what it has; nobody is led to a place without a position', async () => {
  const spots = [{ name: 'Balat', location: { latitude: '41.03', longitude: 28.9 } }, { name: 'Nowhere', location: { latitude: 0, longitude: 0 } }, null]
  mockResponse({
    success: true,
    data: {
      recommendedRestaurants: [{}, { id: 3 }, { name: 'Usta' }],
      itinerary: { spots, days: 4 },
      aiPlan: {
        available: 1,
        plans: [
          {
            mapPoints: [
              { latitude: 95, longitude: 0 },
              { latitude: 41, longitude: 29 },
            ],
          },
        ],
      },
    },
  })
  const { itinerary, aiPlan, recommendedRestaurants } = (await pollTripPlanResult(1)).data!.answer!
  expect(recommendedRestaurants).toEqual([{ name: 'Usta' }])
  expect(itinerary?.spots.map(({ name, location }) => [name, location])).toEqual([
    ['Balat', { latitude: 41.03, longitude: 28.9 }],
    ['Nowhere', undefined],
  ])
  expect([itinerary?.days, aiPlan?.plans[0]?.mapPoints]).toEqual([4, [{ latitude: 41, longitude: 29 }]])
})

test('an itinerary is saved, and comes back as a record, as JSON or as a text', async () => {
  const request = { title: 'A', destination: 'B', totalDays: 1, budget: 0, itineraryJson: '{}', itineraryHash: '0', planType: 'AI' } as const
  mockResponse({ success: true, tripPlanId: 7 })
  expect(await saveItinerary(request)).toBe(7)
  mockResponse({ success: false, tripPlanId: 7, message: 'Too many' })
  await expect(saveItinerary(request)).rejects.toThrow('Too many')
  for (const [kept, read] of [
    ['{"days":[{"day":1}]}', { days: [{ day: 1 }] }],
    [{ text: 'Rest' }, { text: 'Rest' }],
    ['Walk, then rest', { text: 'Walk, then rest' }],
  ]) {
    mockResponse({ success: true, data: { itinerary: kept } })
    expect((await getTripPlan(7)).data.itinerary).toMatchObject(read as object)
  }
})

test('conversations come in three forms; a refusal is none of them', async () => {
  const rows = [{ group_id: 1, content: 'Hi', created_at: '2027-01-02' }, null]
  const expectedMessages = [{ group_id: '1', content: 'Hi', role: 'USER', created_at: new Date(2027, 0, 2).getTime() }]
  for (const [body, page] of [
    [rows, { list: expectedMessages }],
    [
      { content: rows, last: true },
      { list: expectedMessages, last: true },
    ],
    [{ success: true, data: rows }, { list: expectedMessages }],
    [
      { success: true, data: { content: rows, last: false } },
      { list: expectedMessages, last: false },
    ],
    [{ success: true, data: null }, { list: [] }],
  ] as [unknown, object][]) {
    mockResponse(body)
    expect(await getChatHistory()).toMatchObject(page)
  }
  mockResponse({ success: false, message: 'Closed today' })
  await expect(getChatHistory()).rejects.toThrow('Closed today')
  await expect(deleteChatHistory('g')).rejects.toThrow('Closed today')
  mockResponse('')
  await deleteChatHistory('g')
  expect(vi.mocked(send).mock.lastCall![0]).toMatchObject({ method: 'DELETE', url: `${aiTravelConfig.baseUrl}/api/v1/chat-history/g` })
})
