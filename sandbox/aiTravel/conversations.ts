/*
 * Serves the assistant's endpoints: it accepts questions, reports progress, and keeps chat
 * histories and saved trips in memory. A question is stored at once and registered as a task; its
 * answer is created only when the thinking time is over and someone polls the task or opens the
 * history. Sample conversations are added on first use, in the language of that call. This has to
 * happen before anything else touches the messages of user 1, because an existing list counts as
 * already filled.
 */
import { RawResponse, refuse, type Call } from '../protocol'
import { translate, parseTranslations } from '../texts'
import type { Feature } from '../world'
import { createAnswer, createPlan, type ConversationState } from './assistant'
import { plannableCities } from './quarters'
import { paginateFromZero } from './paging'

interface Message {
  id: number
  group_id: string
  role: 'USER' | 'ASSISTANT'
  content: string
  created_at: string
}

const MINUTE = 60_000
const FIRST_TRIP = 4001

/** Conversations of the first sample user: minutes since each one, and the user's questions. */
const SAMPLE_CONVERSATIONS: [number, ...string[]][] = [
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
const createUrlBuilder =
  ({ headers }: Call) =>
  (path: string) =>
    `http://${headers.get('host')}${path}`

const conversations: Feature = world => {
  const messages = new Map<number, Message[]>()
  const states = new Map<string, ConversationState>()
  const tasks = new Map<string, { uid?: number; started: number; complete: () => unknown }>()
  /** Saved itineraries by user and id. */
  const trips = new Map<string, Record<string, unknown>>()
  // Shared by messages and tasks, so ids are unique but message ids have gaps.
  let lastId = 900

  // Creates the entry on first access and returns the stored object itself, so changes made by
  // createAnswer last until the next question.
  const getState = (groupId: string) => states.get(groupId) ?? states.set(groupId, { asked: [] }).get(groupId)!
  const getMessages = (uid: number) => messages.get(uid) ?? messages.set(uid, []).get(uid)!
  const addMessage = (uid: number, group_id: string, role: Message['role'], content: string, time = Date.now()) =>
    getMessages(uid).push({ id: ++lastId, group_id, role, content, created_at: new Date(time).toISOString() })

  /** Creates a response and stores it as JSON in the conversation. */
  function addReply(
    uid: number,
    groupId: string,
    prompt: string,
    language: string,
    toUrl: (path: string) => string,
    time?: number,
  ) {
    const data = createAnswer(prompt, getState(groupId), language, toUrl)
    // The history holds the answer as JSON text inside a success envelope, while the caller gets
    // the bare data.
    addMessage(uid, groupId, 'ASSISTANT', JSON.stringify({ success: true, data }), time)
    return data
  }

  const saveTrip = (uid: number, trip: Record<string, unknown>) => {
    // Counts the trips of all users, so the first one gets 4001 and the next 4002. This gives
    // unique ids only as long as trips are never removed.
    const id = FIRST_TRIP + trips.size
    // The given fields come last so that they can replace the defaults, as the sample trip does
    // with its status.
    trips.set(`${uid}:${id}`, { id, status: 'DRAFT', createdAt: new Date().toISOString(), ...trip })
    return id
  }

  function addSampleConversations(call: Call) {
    // Deleting conversations leaves the list in place, even if empty, so the samples don't come
    // back.
    if (messages.has(1)) return
    SAMPLE_CONVERSATIONS.forEach(([ago, ...questions], index) =>
      questions.forEach((question, turn) => {
        // Turns are four minutes apart and each reply follows after 20 seconds: the questions of
        // the first conversation are 50 and 46 minutes old.
        const time = Date.now() - ago * MINUTE + turn * 4 * MINUTE
        const groupId = `chat_${index + 1}`
        const prompt = translate(parseTranslations(question), call.language)
        addMessage(1, groupId, 'USER', prompt, time)
        addReply(1, groupId, prompt, call.language, createUrlBuilder(call), time + 20_000)
      }),
    )
    const { name, destination, itinerary } = createPlan(plannableCities[0]!, 4, call.language, createUrlBuilder(call))
    saveTrip(1, { title: name, destination, totalDays: 4, budget: itinerary.route.budget, itinerary, status: 'ACTIVE' })
    // The samples are listed from newest to oldest, but the history expects the oldest first. ISO
    // times in UTC sort correctly as text.
    messages.get(1)!.sort((a, b) => a.created_at.localeCompare(b.created_at))
  }

  /** Completes all requests that are due, even if no client is waiting. */
  const completeDueTasks = () =>
    tasks.forEach(({ started, complete }) => Date.now() - started >= world.thinkingTime && complete())

  return {
    'POST ai/prompt/async': call => {
      const { prompt, groupId } = call.body
      if (!prompt?.trim() || !groupId) refuse('There is no question')
      addSampleConversations(call)
      addMessage(call.uid!, groupId, 'USER', prompt)
      const taskId = `task-${++lastId}`
      let response: unknown
      tasks.set(taskId, {
        uid: call.uid,
        started: Date.now(),
        // Runs again on each poll and each time the history is opened, because tasks stay in the
        // map. Keeping the first response prevents duplicate replies in the conversation.
        complete: () => (response ??= addReply(call.uid!, groupId, prompt, call.language, createUrlBuilder(call))),
      })
      return { taskId }
    },
    'GET ai/result/:taskId': ({ params, uid }) => {
      const task = tasks.get(params.taskId!)
      if (task?.uid !== uid) return { status: 'NOT_FOUND' }
      // The stage follows from the share of time that has passed: 0.6 × 4 is 2.4, which gives
      // PLANNING. With a thinking time of 0 the result is not below 1, so the answer comes at
      // once.
      const progress = (Date.now() - task!.started) / world.thinkingTime
      return progress < 1
        ? { status: 'PENDING', stage: STAGES[Math.floor(progress * STAGES.length)] }
        : task!.complete()
    },

    'GET chat-history': call => {
      addSampleConversations(call)
      completeDueTasks()
      // Newest first, on a copy, because the stored list must stay in chronological order. The
      // messages of a single conversation are returned oldest first.
      return paginateFromZero(getMessages(call.uid!).toReversed(), call)
    },
    'GET chat-history/messages': call => {
      addSampleConversations(call)
      completeDueTasks()
      return paginateFromZero(
        getMessages(call.uid!).filter(line => line.group_id === call.query.groupId),
        call,
      )
    },
    'DELETE chat-history/:groupId': ({ uid, params }) => {
      const remaining = getMessages(uid!).filter(line => line.group_id !== params.groupId)
      // An equal length means that nothing matched the group.
      if (remaining.length === getMessages(uid!).length) refuse('This conversation does not exist any more')
      messages.set(uid!, remaining)
      return null
    },

    'POST trip/save-itinerary': ({ uid, body }) => {
      const { title, destination, totalDays, budget, itineraryJson, planType } = body
      // A budget of 0 is accepted because only its type is checked, while totalDays must be a
      // whole number above 0.
      const isComplete =
        title &&
        destination &&
        Number.isInteger(totalDays) &&
        totalDays > 0 &&
        typeof budget === 'number' &&
        /^(AI|TOUR)$/.test(planType)
      if (!isComplete || !itineraryJson) refuse('This plan is not complete')
      return new RawResponse({
        success: true,
        tripPlanId: saveTrip(uid!, { title, destination, totalDays, budget, itinerary: itineraryJson }),
      })
    },
    'GET trip/:id': call => {
      // Adds the samples here too, so that the sample trip can be opened before any history has
      // been loaded.
      addSampleConversations(call)
      return trips.get(`${call.uid}:${call.params.id}`) ?? refuse('This itinerary does not exist any more')
    },
  }
}

export default conversations
