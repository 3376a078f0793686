import { Raw, refuse } from '../protocol'
import type { Feature } from '../world'
import { answer, type Understood } from './assistant'
import { pageFrom } from './paging'

interface Line {
  id: number
  group_id: string
  role: 'USER' | 'ASSISTANT'
  content: string
  created_at: string
}

const MINUTE = 60_000

/** Earlier conversations of the first sample user: how long ago, and what was asked. */
const EARLIER: [number, string, ...string[]][] = [
  [50, 'Istanbul in October, two adults and two children. What do you suggest?', 'Please plan four days for us. We love history and good food.'],
  [26 * 60, 'Where do people eat in Kuala Lumpur?'],
  [5 * 24 * 60, 'أريد زيارة سمرقند مع والديّ', 'شكراً!'],
  [40 * 24 * 60, 'A week in Dubai with a pram', 'Thanks, that is perfect'],
  [400 * 24 * 60, 'Somewhere warm, please'],
]

/** How the assistant thinks: its progress by the share of the time that it takes. */
const STAGES = ['READING', 'SEARCHING', 'PLANNING', 'WRITING']

const conversations: Feature = world => {
  const lines = new Map<number, Line[]>()
  const known = new Map<string, Understood>()
  const tasks = new Map<string, { uid?: number; started: number; done: () => unknown }>()
  const trips = new Map<string, Record<string, unknown>>()
  let lastId = 900

  const understood = (groupId: string) => known.get(groupId) ?? known.set(groupId, { asked: [] }).get(groupId)!
  const linesOf = (uid: number) => lines.get(uid) ?? lines.set(uid, []).get(uid)!
  const write = (uid: number, group_id: string, role: Line['role'], content: string, time = Date.now()) =>
    linesOf(uid).push({ id: ++lastId, group_id, role, content, created_at: new Date(time).toISOString() })

  /** What is answered is kept as the whole reply. */
  function reply(uid: number, groupId: string, prompt: string, language: string, address: (path: string) => string, time?: number) {
    const data = answer(prompt, understood(groupId), language, address)
    write(uid, groupId, 'ASSISTANT', JSON.stringify({ success: true, data }), time)
    return data
  }

  function remember(address: (path: string) => string) {
    if (lines.has(1)) return
    EARLIER.toReversed().forEach(([ago, ...questions], index) =>
      questions.forEach((question, turn) => {
        const time = Date.now() - ago * MINUTE + turn * 4 * MINUTE
        write(1, `chat_${index + 1}`, 'USER', question, time)
        reply(1, `chat_${index + 1}`, question, /[ء-ي]/.test(question) ? 'ar' : 'en', address, time + 20_000)
      }),
    )
  }
  const addressFor =
    ({ headers }: { headers: Headers }) =>
    (path: string) =>
      `http://${headers.get('host')}${path}`

  return {
    'POST ai/prompt/async': call => {
      const { prompt, groupId } = call.body
      if (!prompt?.trim() || !groupId) refuse('There is no question')
      remember(addressFor(call))
      write(call.uid!, groupId, 'USER', prompt)
      const taskId = `task-${++lastId}`
      let given: unknown
      tasks.set(taskId, { uid: call.uid, started: Date.now(), done: () => (given ??= reply(call.uid!, groupId, prompt, call.language, addressFor(call))) })
      return { taskId }
    },
    'GET ai/result/:taskId': ({ params, uid }) => {
      const task = tasks.get(params.taskId!)
      if (task?.uid !== uid) return { status: 'NOT_FOUND' }
      const share = (Date.now() - task!.started) / world.thinkingTime
      return share < 1 ? { status: 'PENDING', stage: STAGES[Math.floor(share * STAGES.length)] } : task!.done()
    },

    'GET chat-history': call => {
      remember(addressFor(call))
      return pageFrom(linesOf(call.uid!).toReversed(), call)
    },
    'GET chat-history/messages': call => {
      remember(addressFor(call))
      return pageFrom(linesOf(call.uid!).filter(line => line.group_id === call.query.groupId), call)
    },
    'DELETE chat-history/:groupId': ({ uid, params }) => {
      const left = linesOf(uid!).filter(line => line.group_id !== params.groupId)
      if (left.length === linesOf(uid!).length) refuse('This conversation does not exist any more')
      lines.set(uid!, left)
      return null
    },

    'POST trip/save-itinerary': ({ uid, body }) => {
      const { title, destination, totalDays, budget, itineraryJson, planType } = body
      const isSound = title && destination && Number.isInteger(totalDays) && totalDays > 0 && typeof budget === 'number' && /^(AI|TOUR)$/.test(planType)
      if (!isSound || !itineraryJson) refuse('This plan is not complete')
      const tripPlanId = 4000 + trips.size + 1
      trips.set(`${uid}:${tripPlanId}`, { id: tripPlanId, title, destination, totalDays, budget, itinerary: itineraryJson, status: 'DRAFT', createdAt: new Date().toISOString() })
      return new Raw({ success: true, tripPlanId })
    },
    'GET trip/:id': ({ uid, params }) => trips.get(`${uid}:${params.id}`) ?? refuse('This itinerary does not exist any more'),
  }
}

export default conversations
