import { Raw, refuse, type Call } from '../protocol'
import { say, texts } from '../texts'
import type { Feature } from '../world'
import { answer, plan, type Understood } from './assistant'
import { knownCities } from './quarters'
import { pageFrom } from './paging'

interface Line {
  id: number
  group_id: string
  role: 'USER' | 'ASSISTANT'
  content: string
  created_at: string
}

const MINUTE = 60_000
const FIRST_TRIP = 4001

/** Earlier conversations of the first sample user: their age and the questions. */
const EARLIER: [number, ...string[]][] = [
  [
    50,
    'Istanbul in October, two adults and two children. What do you suggest? | إسطنبول في أكتوبر، بالغان وطفلان. بماذا تنصح؟ | 十月去伊斯坦布尔，两大两小，有什么建议？',
    'Please plan four days for us. We love history and good food. | خطط لنا أربعة أيام من فضلك. نحب التاريخ والطعام الطيب. | 请为我们安排四天，我们喜欢历史和美食。',
  ],
  [26 * 60, 'Where do people eat in Kuala Lumpur? | أين يأكل الناس في كوالالمبور؟ | 吉隆坡当地人去哪里吃？'],
  [5 * 24 * 60, 'Samarkand with my parents | سمرقند مع والديّ | 和父母去撒马尔罕', 'Thank you! | شكراً! | 谢谢！'],
  [40 * 24 * 60, 'A week in Dubai with a pram | أسبوع في دبي مع عربة أطفال | 推着婴儿车去迪拜一周'],
  [400 * 24 * 60, 'Somewhere warm, please | مكان دافئ من فضلك | 想去暖和的地方'],
]

/** Progress stages of a response, each with an equal share of the time. */
const STAGES = ['READING', 'SEARCHING', 'PLANNING', 'WRITING']

/** This service returns absolute picture URLs. */
const addressFor =
  ({ headers }: Call) =>
  (path: string) =>
    `http://${headers.get('host')}${path}`

const conversations: Feature = world => {
  const lines = new Map<number, Line[]>()
  const known = new Map<string, Understood>()
  const tasks = new Map<string, { uid?: number; started: number; done: () => unknown }>()
  /** Saved itineraries by user and id. */
  const trips = new Map<string, Record<string, unknown>>()
  let lastId = 900

  const understood = (groupId: string) => known.get(groupId) ?? known.set(groupId, { asked: [] }).get(groupId)!
  const linesOf = (uid: number) => lines.get(uid) ?? lines.set(uid, []).get(uid)!
  const write = (uid: number, group_id: string, role: Line['role'], content: string, time = Date.now()) =>
    linesOf(uid).push({ id: ++lastId, group_id, role, content, created_at: new Date(time).toISOString() })

  /** Creates a response and stores it as JSON in the conversation. */
  function reply(uid: number, groupId: string, prompt: string, language: string, address: (path: string) => string, time?: number) {
    const data = answer(prompt, understood(groupId), language, address)
    write(uid, groupId, 'ASSISTANT', JSON.stringify({ success: true, data }), time)
    return data
  }

  const keep = (uid: number, trip: Record<string, unknown>) => {
    const id = FIRST_TRIP + trips.size
    trips.set(`${uid}:${id}`, { id, status: 'DRAFT', createdAt: new Date().toISOString(), ...trip })
    return id
  }

  function remember(call: Call) {
    if (lines.has(1)) return
    EARLIER.forEach(([ago, ...questions], index) =>
      questions.forEach((question, turn) => {
        const time = Date.now() - ago * MINUTE + turn * 4 * MINUTE
        const groupId = `chat_${index + 1}`
        const asked = say(texts(question), call.language)
        write(1, groupId, 'USER', asked, time)
        reply(1, groupId, asked, call.language, addressFor(call), time + 20_000)
      }),
    )
    const { name, destination, itinerary } = plan(knownCities[0]!, 4, call.language, addressFor(call))
    keep(1, { title: name, destination, totalDays: 4, budget: itinerary.route.budget, itinerary, status: 'ACTIVE' })
    lines.get(1)!.sort((a, b) => a.created_at.localeCompare(b.created_at))
  }

  /** Completes all requests that are due, even if no client is waiting. */
  const finish = () => tasks.forEach(({ started, done }) => Date.now() - started >= world.thinkingTime && done())

  return {
    'POST ai/prompt/async': call => {
      const { prompt, groupId } = call.body
      if (!prompt?.trim() || !groupId) refuse('There is no question')
      remember(call)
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
      remember(call)
      finish()
      return pageFrom(linesOf(call.uid!).toReversed(), call)
    },
    'GET chat-history/messages': call => {
      remember(call)
      finish()
      return pageFrom(
        linesOf(call.uid!).filter(line => line.group_id === call.query.groupId),
        call,
      )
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
      return new Raw({ success: true, tripPlanId: keep(uid!, { title, destination, totalDays, budget, itinerary: itineraryJson }) })
    },
    'GET trip/:id': call => {
      remember(call)
      return trips.get(`${call.uid}:${call.params.id}`) ?? refuse('This itinerary does not exist any more')
    },
  }
}

export default conversations
