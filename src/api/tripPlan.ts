import { endpoints } from '@/config/aiTravel'
import { t } from '@/locale/translator'
import { isTimeout } from '@/platform/http'
import { requireSuccess, generateTravelToken, responseSchema } from '@/utils/server/aiHttpRequest'
import { aiTravel } from '@/utils/server/backend'
import { NoResponseError, RefusedError } from '@/utils/server/errors'
import {
  nonBlankText,
  flag,
  id,
  list,
  milliseconds,
  number,
  record,
  text,
  type Id,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { hasHtmlTags, toPlainText } from '@/utils/text/plainText'
import { getChatHistory } from './chatHistory'

/** Reads a text of the travel assistant without the HTML that it may contain. */
const plainTextSchema: Schema<string> = value => {
  const html = nonBlankText(value)
  return html && hasHtmlTags(html) ? toPlainText(html) || undefined : html
}

/** Reads an amount. Some are texts such as "from 899". */
const amountSchema: Schema<number | string> = value => number(value) ?? nonBlankText(value)

const pointSchema = record({ latitude: number, longitude: number })
/** Reads a position. 0, 0 means that it is unknown. */
const knownPositionSchema: Schema<Infer<typeof pointSchema>> = value => {
  const position = pointSchema(value)
  return position &&
    (position.latitude || position.longitude) &&
    Math.abs(position.latitude) <= 90 &&
    Math.abs(position.longitude) <= 180
    ? position
    : undefined
}

const productSchema = record(
  { images: list(nonBlankText), highlights: list(plainTextSchema), languages: list(nonBlankText) },
  {
    id,
    productCode: nonBlankText,
    name: plainTextSchema,
    subtitle: plainTextSchema,
    /** In yuan if `currency` is not set. */
    price: amountSchema,
    originalPrice: amountSchema,
    currency: nonBlankText,
    imageUrl: nonBlankText,
    /** "POI" for sights. */
    productType: nonBlankText,
    productTypeLabel: nonBlankText,
    category: nonBlankText,
    rating: number,
    location: plainTextSchema,
    description: plainTextSchema,
  },
)
/** A tour or a sight that the assistant recommends. Sights (`productType` "POI") cannot be booked. */
export type PlannerProduct = Infer<typeof productSchema>

const restaurantSchema = record(
  { name: plainTextSchema },
  { id, description: plainTextSchema, address: plainTextSchema },
)
export type PlannerRestaurant = Infer<typeof restaurantSchema>

const weatherSchema = record({}, { weather: nonBlankText, temperature: nonBlankText })

const spotSchema = record(
  {
    images: list(nonBlankText),
    dayRange: list(number),
    activities: list(record({}, { title: plainTextSchema, description: plainTextSchema })),
  },
  {
    name: plainTextSchema,
    location: knownPositionSchema,
    weatherInfo: weatherSchema,
    imageUrl: nonBlankText,
    coverImage: nonBlankText,
    metadata: record({}, { imageUrl: nonBlankText }),
    destination: plainTextSchema,
    address: plainTextSchema,
    description: plainTextSchema,
    duration: nonBlankText,
    cost: amountSchema,
  },
)
/** A place to visit on a trip. */
export type PlannerSpot = Infer<typeof spotSchema>

const daySchema = record(
  {
    activities: list(
      record(
        {},
        {
          time: nonBlankText,
          name: plainTextSchema,
          title: plainTextSchema,
          description: plainTextSchema,
          location: plainTextSchema,
        },
      ),
    ),
  },
  { day: number, date: nonBlankText },
)

const itinerarySchema = record(
  { spots: list(spotSchema) },
  {
    title: plainTextSchema,
    destination: plainTextSchema,
    route: record({}, { destination: plainTextSchema, totalDays: number, budget: number }),
    totalDays: number,
    /** The days of the trip, or only their number. */
    days: (value: unknown) => (Array.isArray(value) ? list(daySchema)(value) : number(value)),
    budget: number,
    weatherInfo: weatherSchema,
    text: plainTextSchema,
    content: plainTextSchema,
    /** The tours, if the user has saved recommended tours instead of a plan. */
    products: list(productSchema),
  },
)
/** The content of a trip, as the assistant returns it and as a saved `TripPlan` contains it. */
export type PlannerItinerary = Infer<typeof itinerarySchema>

const mapPointSchema: Schema<Infer<typeof pointSchema> & { name?: string; day?: number | null }> = value =>
  knownPositionSchema(value) &&
  record({ latitude: number, longitude: number }, { name: plainTextSchema, day: number })(value)
/** A place on the map of a trip. `day` is the day on which it is visited. */
export type PlannerMapPoint = Infer<typeof mapPointSchema>

const aiPlanSchema = record(
  { highlightSpots: list(nonBlankText), halalRestaurants: list(restaurantSchema), mapPoints: list(mapPointSchema) },
  {
    planId: id,
    name: plainTextSchema,
    summary: plainTextSchema,
    duration: nonBlankText,
    destination: plainTextSchema,
    itinerary: itinerarySchema,
    hasHalalOptions: flag,
    hasWeather: flag,
  },
)
/** A trip that the assistant has planned. */
export type AiPlan = Infer<typeof aiPlanSchema>

/**
 * The assistant may return both recommended tours and a generated plan. These fields describe the tab for each of them.
 */
const choiceFields = {
  title: plainTextSchema,
  subtitle: plainTextSchema,
  selectionKey: nonBlankText,
  selectable: flag,
  selectionHint: plainTextSchema,
}

const responseFields = {
  guidanceMessage: plainTextSchema,
  text: plainTextSchema,
  content: plainTextSchema,
  recommendedProducts: list(productSchema),
  tourRecommendations: record(
    {},
    { ...choiceFields, products: (value: unknown) => (Array.isArray(value) ? list(productSchema)(value) : undefined) },
  ),
  aiPlan: record({ plans: list(aiPlanSchema) }, { ...choiceFields, available: flag }),
  itineraryData: itinerarySchema,
  itinerary: itinerarySchema,
  recommendedRestaurants: list(restaurantSchema),
  suggestedQuestions: list(nonBlankText),
}
/** What the assistant responds to a question. */
export const assistantResponseSchema = record({}, responseFields)
export type AssistantResponse = Infer<typeof assistantResponseSchema>

const RESPONSE_FIELD_NAMES = [...Object.keys(responseFields), 'itineraryIntent']

/**
 * Reads the result of a task: its `status` while it is running or if it has failed, otherwise the assistant's response.
 */
const taskSchema: Schema<{ status?: string; answer?: AssistantResponse }> = value => {
  const { status } = record({}, { status: nonBlankText })(value) ?? {}
  if (status) return { status }
  return typeof value === 'object' && value !== null && RESPONSE_FIELD_NAMES.some(name => name in value)
    ? { answer: assistantResponseSchema(value) }
    : undefined
}

/** Requests a token for the AI-travel service. The app itself does so automatically. @public */
export const generateToken = generateTravelToken
/** Sends profile data of the user to the AI-travel service. Not used by the app. @public */
export const syncProfile = (body: object) =>
  aiTravel.post(endpoints.syncProfile, body, { onLostResponse: 'repeatable' })
/** Returns the trips that the travel assistant has planned for the user. Not used by the app. @public */
export const getUserAiTripPlans = ({ page = 0, size = 10 } = {}) =>
  aiTravel.get(endpoints.getUserAiTripPlans, { page, size })
/** Sets the status of a planned trip. Not used by the app. @public */
export const updateTripPlanStatus = (tripPlanId: Id, status: string) =>
  aiTravel.put(
    aiTravel.path(endpoints.updateTripPlanStatus, { tripPlanId }),
    { status },
    { onLostResponse: 'repeatable' },
  )

export interface AssistantQuestion {
  prompt: string
  /** Id of the conversation. */
  groupId: string
}

/** Asks the assistant and waits for the response. The app uses `generateTripPlanAsync` instead. @public */
export const generateTripPlan = (body: AssistantQuestion) =>
  aiTravel.post(endpoints.aiPrompt, body, { onLostResponse: 'repeatable' })

const submittedTaskSchema = record({}, { taskId: id, data: record({ taskId: id }), success: flag, message: text })

const QUESTION_FOUND = { success: true }

/**
 * Returns the newest message. If the chat history is down although there is a connection, that counts as a refusal: the
 * question can still be sent, because the assistant may work.
 */
async function fetchNewestMessage(signal?: AbortSignal) {
  try {
    return (await getChatHistory({ page: 0, size: 1 }, signal)).list[0]
  } catch (error) {
    // the `cause` is a connection error: after a gateway's response, there is none
    const isDown = error instanceof NoResponseError && (!error.cause || isTimeout(error.cause))
    throw isDown ? new RefusedError(error.message, { cause: error }) : error
  }
}

/**
 * For a lost response: looks for the question in the conversations, among the messages that are newer than the request.
 */
const findQuestion =
  ({ prompt }: AssistantQuestion, signal?: AbortSignal) =>
  async () => {
    const newestBefore = JSON.stringify(await fetchNewestMessage(signal))
    return async () => {
      // an error is no refusal here: a question that may have arrived must not be sent again
      for (const message of (await getChatHistory({ page: 0, size: 10 })).list) {
        if (JSON.stringify(message) === newestBefore) return false
        if (message.content === prompt) return QUESTION_FOUND
      }
      return false
    }
  }

/**
 * Asks the assistant. Returns the id of the task, for `pollTripPlanResult`. If the id was lost although the question
 * has arrived, returns undefined: the response then appears in the conversation only.
 */
export async function generateTripPlanAsync(body: AssistantQuestion, signal?: AbortSignal) {
  const response = await aiTravel.post(endpoints.aiPromptAsync, body, {
    schema: submittedTaskSchema,
    onLostResponse: findQuestion(body, signal),
    signal,
  })
  if (response === QUESTION_FOUND) return undefined
  const taskId = response.data?.taskId ?? response.taskId
  if (response.success === false) throw new RefusedError(response.message || t('errors.default'))
  if (taskId === undefined) throw new Error(response.message || 'Failed to get taskId from async job submission')
  return taskId
}

/** Returns the assistant's response, or the status of its task if that is still running or has failed. */
export const pollTripPlanResult = (taskId: Id, signal?: AbortSignal) =>
  aiTravel.get(aiTravel.path(endpoints.aiPromptResult, { taskId }), {}, { schema: responseSchema(taskSchema), signal })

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

/** Saves an itinerary on the server and returns its id. */
export async function saveItinerary(body: SaveItineraryRequest) {
  const { success, tripPlanId, message } = await aiTravel.post(endpoints.saveItinerary, body, {
    schema: record({}, { success: flag, tripPlanId: id, message: text }),
    onLostResponse: 'repeatable',
  })
  if (success === false) throw new RefusedError(message || t('travel.failedToSave'))
  if (tripPlanId === undefined) throw new NoResponseError(message || t('travel.failedToSave'))
  return tripPlanId
}

/** Reads a saved itinerary: an object, its JSON text, or plain text. */
const storedItinerarySchema: Schema<PlannerItinerary> = value => {
  if (typeof value !== 'string') return itinerarySchema(value)
  try {
    return itinerarySchema(JSON.parse(value)) ?? { spots: [], text: value }
  } catch {
    return { spots: [], text: value }
  }
}

const tripPlanSchema = record(
  {},
  {
    title: plainTextSchema,
    destination: plainTextSchema,
    totalDays: number,
    budget: number,
    currency: nonBlankText,
    /** For example "DRAFT", "ACTIVE", "COMPLETED" or "ARCHIVED". */
    status: nonBlankText,
    itinerary: storedItinerarySchema,
    createdAt: milliseconds,
    created_at: milliseconds,
    createdTime: milliseconds,
    createTime: milliseconds,
  },
)
/** An itinerary that the user has saved. */
export type TripPlan = Infer<typeof tripPlanSchema>

/** Returns a saved itinerary. */
export const getTripPlan = (tripPlanId: Id, signal?: AbortSignal) =>
  requireSuccess(
    aiTravel.get(
      aiTravel.path(endpoints.getTripPlan, { tripPlanId }),
      {},
      { schema: responseSchema(tripPlanSchema), signal },
    ),
  )
