import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { agreed, generateTravelToken, reply } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import { NoResponseError, RefusedError } from '@/utils/server/errors'
import { filled, flag, id, list, milliseconds, number, record, text, type Id, type Read, type Reader } from '@/utils/server/read'
import { hasHtmlTags, toPlainText } from '@/utils/text/plainText'
import { getChatHistory } from './chatHistory'

/** A text written by the assistant, which may contain HTML. */
const words: Reader<string> = value => {
  const written = filled(value)
  return written && hasHtmlTags(written) ? toPlainText(written) || undefined : written
}

/** A number, or a text if there is none. */
const amount: Reader<number | string> = value => number(value) ?? filled(value)

const point = record({ latitude: number, longitude: number })
/** Coordinates of 0, 0 mean that the position is unknown. */
const position: Reader<Read<typeof point>> = value => {
  const found = point(value)
  return found && (found.latitude || found.longitude) && Math.abs(found.latitude) <= 90 && Math.abs(found.longitude) <= 180 ? found : undefined
}

/** A recommended tour, or a sight that cannot be booked. */
const product = record(
  { images: list(filled), highlights: list(words), languages: list(filled) },
  {
    id,
    productCode: filled,
    name: words,
    subtitle: words,
    /** In yuan if `currency` is not set. */
    price: amount,
    originalPrice: amount,
    currency: filled,
    imageUrl: filled,
    /** "POI" for sights. */
    productType: filled,
    productTypeLabel: filled,
    category: filled,
    rating: number,
    location: words,
    description: words,
  },
)
export type PlannerProduct = Read<typeof product>

const restaurant = record({ name: words }, { id, description: words, address: words })
export type PlannerRestaurant = Read<typeof restaurant>

const weather = record({}, { weather: filled, temperature: filled })

const spot = record(
  { images: list(filled), dayRange: list(number), activities: list(record({}, { title: words, description: words })) },
  {
    name: words,
    location: position,
    weatherInfo: weather,
    imageUrl: filled,
    coverImage: filled,
    metadata: record({}, { imageUrl: filled }),
    destination: words,
    address: words,
    description: words,
    duration: filled,
    cost: amount,
  },
)
export type Spot = Read<typeof spot>

const day = record({ activities: list(record({}, { time: filled, name: words, title: words, description: words, location: words })) }, { day: number, date: filled })

const itinerary = record(
  { spots: list(spot) },
  {
    title: words,
    destination: words,
    route: record({}, { destination: words, totalDays: number, budget: number }),
    totalDays: number,
    /** The days, or only their number. */
    days: (value: unknown) => (Array.isArray(value) ? list(day)(value) : number(value)),
    budget: number,
    weatherInfo: weather,
    text: words,
    content: words,
    /** Set if a selection of tours was saved. */
    products: list(product),
  },
)
export type Itinerary = Read<typeof itinerary>

const mapPoint: Reader<Read<typeof point> & { name?: string; day?: number | null }> = value =>
  position(value) && record({ latitude: number, longitude: number }, { name: words, day: number })(value)
export type MapPoint = Read<typeof mapPoint>

const aiPlan = record(
  { highlightSpots: list(filled), halalRestaurants: list(restaurant), mapPoints: list(mapPoint) },
  { planId: id, name: words, summary: words, duration: filled, destination: words, itinerary, hasHalalOptions: flag, hasWeather: flag },
)
export type AiPlan = Read<typeof aiPlan>

/** Fields with which the user chooses between recommended tours and a generated plan. */
const variant = { title: words, subtitle: words, selectionKey: filled, selectable: flag, selectionHint: words }

const answerFields = {
  guidanceMessage: words,
  text: words,
  content: words,
  recommendedProducts: list(product),
  tourRecommendations: record({}, { ...variant, products: (value: unknown) => (Array.isArray(value) ? list(product)(value) : undefined) }),
  aiPlan: record({ plans: list(aiPlan) }, { ...variant, available: flag }),
  itineraryData: itinerary,
  itinerary,
  recommendedRestaurants: list(restaurant),
  suggestedQuestions: list(filled),
}
/** The assistant's response to a question. */
export const tripResult = record({}, answerFields)
export type TripResult = Read<typeof tripResult>

const known = [...Object.keys(answerFields), 'itineraryIntent']

/** The state of a running request, or the assistant's response, which has no `buildStatusReport`. */
const task: Reader<{ status?: string; answer?: TripResult }> = value => {
  const { status } = record({}, { status: filled })(value) ?? {}
  if (status) return { status }
  return typeof value === 'object' && value !== null && known.some(name => name in value) ? { answer: tripResult(value) } : undefined
}

/** @public */
export const generateToken = generateTravelToken
/** @public */
export const syncProfile = (body: object) => aiTravel.post(endpoints.syncProfile, body, { onLostResponse: 'repeatable' })
/** @public */
export const getUserAiTripPlans = ({ page = 0, size = 10 } = {}) => aiTravel.get(endpoints.getUserAiTripPlans, { page, size })
/** @public */
export const updateTripPlanStatus = (tripPlanId: Id, status: string) =>
  aiTravel.put(aiTravel.path(endpoints.updateTripPlanStatus, { tripPlanId }), { status }, { onLostResponse: 'repeatable' })

export interface PromptRequest {
  prompt: string
  /** Id of the conversation. */
  groupId: string
}

/** @public */
export const generateTripPlan = (body: PromptRequest) => aiTravel.post(endpoints.aiPrompt, body, { onLostResponse: 'repeatable' })

const submitted = record({}, { taskId: id, data: record({ taskId: id }), success: flag, message: text })

const KEPT = { success: true }

/** Looks for the question in the messages that were added since the request was prepared. */
const findQuestion =
  ({ prompt }: PromptRequest) =>
  async () => {
    const [before] = (await getChatHistory({ page: 0, size: 1 })).list.map(message => JSON.stringify(message))
    return async () => {
      for (const message of (await getChatHistory({ page: 0, size: 10 })).list) {
        if (JSON.stringify(message) === before) return false
        if (message.content === prompt) return KEPT
      }
      return false
    }
  }

/**
 * Submits a question and returns the id of the task that produces the response. Returns undefined if only the lost response's question was found: the
 * assistant's response then has to be loaded from the conversation.
 */
export async function generateTripPlanAsync(body: PromptRequest, signal?: AbortSignal) {
  const answer = await aiTravel.post(endpoints.aiPromptAsync, body, { read: submitted, signal, onLostResponse: findQuestion(body) })
  if (answer === KEPT) return undefined
  const taskId = answer.data?.taskId ?? answer.taskId
  if (answer.success === false) throw new RefusedError(answer.message || t('errors.default'))
  if (taskId === undefined) throw new Error(answer.message || 'Failed to get taskId from async job submission')
  return taskId
}

export const pollTripPlanResult = (taskId: Id, signal?: AbortSignal) => aiTravel.get(aiTravel.path(endpoints.aiPromptResult, { taskId }), {}, { read: reply(task), signal })

export interface SaveItineraryRequest {
  title: string
  destination: string
  totalDays: number
  budget: number
  itineraryJson: string
  itineraryHash: string
  planType: 'AI' | 'TOUR'
  planId?: Id
}

/** Returns the id of the new itinerary. */
export async function saveItinerary(body: SaveItineraryRequest) {
  const { success, tripPlanId, message } = await aiTravel.post(endpoints.saveItinerary, body, {
    read: record({}, { success: flag, tripPlanId: id, message: text }),
    onLostResponse: 'repeatable',
  })
  if (success === false) throw new RefusedError(message || t('travel.failedToSave'))
  if (tripPlanId === undefined) throw new NoResponseError(message || t('travel.failedToSave'))
  return tripPlanId
}

/** Accepts an object, JSON text or plain text. */
const storedItinerary: Reader<Itinerary> = value => {
  if (typeof value !== 'string') return itinerary(value)
  try {
    return itinerary(JSON.parse(value)) ?? { spots: [], text: value }
  } catch {
    return { spots: [], text: value }
  }
}

const tripPlan = record(
  {},
  {
    title: words,
    destination: words,
    totalDays: number,
    budget: number,
    currency: filled,
    /** For example "DRAFT", "ACTIVE", "COMPLETED" or "ARCHIVED". */
    status: filled,
    itinerary: storedItinerary,
    createdAt: milliseconds,
    created_at: milliseconds,
    createdTime: milliseconds,
    createTime: milliseconds,
  },
)
export type TripPlan = Read<typeof tripPlan>

export const getTripPlan = (tripPlanId: Id, signal?: AbortSignal) =>
  agreed(aiTravel.get(aiTravel.path(endpoints.getTripPlan, { tripPlanId }), {}, { read: reply(tripPlan), signal }))
