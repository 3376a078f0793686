import { expect, test, vi } from 'vitest'
import { send } from '@/platform/http'
import { aiTravelConfig } from '@/utils/server/aiTravelConfig'
import { deleteChatHistory, getChatHistory } from './chatHistory'
import { generateTripPlanAsync, getTripPlan, pollTripPlanResult, saveItinerary } from './tripPlan'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
const mockResponse = (body: unknown) => void vi.mocked(send).mockResolvedValue({ status: 200, body })

test('the task id is read from both places where the server sends it', async () => {
  mockResponse({ taskId: 1, data: { taskId: 2 } })
  expect(await generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).toBe(2)
  mockResponse({ taskId: 1 })
  expect(await generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).toBe(1)
  mockResponse({ success: true, data: {} })
  await expect(generateTripPlanAsync({ prompt: 'Hi', groupId: 'g' })).rejects.toThrow('taskId')
})

test.each([
  ['a running task has only a status', { status: 'PENDING', text: 'soon' }, { status: 'PENDING' }],
  [
    'HTML in the assistant’s text becomes plain text',
    { text: '<p>Hello</p><p>there &amp; back</p>' },
    { answer: { text: 'Hello\nthere & back' } },
  ],
  ['a result with only an itinerary intent is accepted', { itineraryIntent: null }, { answer: {} }],
  ['a result without known fields is ignored', { other: 1 }, undefined],
  ['an empty result is ignored', null, undefined],
])('%s', async (_, data, expected) => {
  mockResponse({ success: true, data })
  const response = await pollTripPlanResult(1)
  if (expected) expect(response.data).toMatchObject(expected)
  else expect(response.data).toBeUndefined()
})

test('an incomplete plan keeps its valid parts, and invalid positions are removed', async () => {
  const spots = [
    { name: 'Balat', location: { latitude: '41.03', longitude: 28.9 } },
    { name: 'Nowhere', location: { latitude: 0, longitude: 0 } },
    null,
  ]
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

test('saving an itinerary returns its id, and a saved one is read as an object, JSON or text', async () => {
  const request = {
    title: 'A',
    destination: 'B',
    totalDays: 1,
    budget: 0,
    itineraryJson: '{}',
    itineraryHash: '0',
    planType: 'AI',
  } as const
  mockResponse({ success: true, tripPlanId: 7 })
  expect(await saveItinerary(request)).toBe(7)
  mockResponse({ success: false, tripPlanId: 7, message: 'Too many' })
  await expect(saveItinerary(request)).rejects.toThrow('Too many')
  for (const [stored, expected] of [
    ['{"days":[{"day":1}]}', { days: [{ day: 1 }] }],
    [{ text: 'Rest' }, { text: 'Rest' }],
    ['Walk, then rest', { text: 'Walk, then rest' }],
  ]) {
    mockResponse({ success: true, data: { itinerary: stored } })
    expect((await getTripPlan(7)).data.itinerary).toMatchObject(expected as object)
  }
})

test('the chat history is read in every response format, and a refused request throws', async () => {
  const rows = [{ group_id: 1, content: 'Hi', created_at: '2027-01-02' }, null]
  const expectedMessages = [{ group_id: '1', content: 'Hi', role: 'USER', created_at: new Date(2027, 0, 2).getTime() }]
  for (const [body, expected] of [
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
    expect(await getChatHistory()).toMatchObject(expected)
  }
  mockResponse({ success: false, message: 'Closed today' })
  await expect(getChatHistory()).rejects.toThrow('Closed today')
  await expect(deleteChatHistory('g')).rejects.toThrow('Closed today')
  mockResponse('')
  await deleteChatHistory('g')
  expect(vi.mocked(send).mock.lastCall![0]).toMatchObject({
    method: 'DELETE',
    url: `${aiTravelConfig.baseUrl}/api/v1/chat-history/g`,
  })
})
