import { ref } from 'vue'
import { saveItinerary, type PlannerProduct, type SaveItineraryRequest } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { RefusedError } from '@/utils/server/errors'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import {
  estimateItineraryDays,
  hashCode,
  isTourActive,
  type PlanAnswer,
  type AnswerPresentation,
  type TourAnswer,
} from './answer'

/** Returns the price as a number, or 0 if it does not begin with one, such as "from 899.5". */
const getPrice = ({ price }: PlannerProduct) => Number.parseFloat(String(price)) || 0

function buildTourRequest({ title, subtitle, products }: TourAnswer): SaveItineraryRequest {
  const savedProducts = products.map(({ id, productCode, name, price, imageUrl, productType, location, currency }) => ({
    id,
    productCode,
    name,
    price,
    imageUrl,
    productType,
    location,
    currency,
  }))
  const itineraryJson = JSON.stringify({ type: 'TOUR', title, subtitle, products: savedProducts })
  return {
    title,
    destination: title,
    totalDays: products.length,
    budget: products.reduce((sum, product) => sum + getPrice(product), 0),
    itineraryJson,
    itineraryHash: hashCode(itineraryJson),
    planType: 'TOUR',
    planId: products.flatMap(({ id, productCode }) => id ?? productCode ?? []).join('_') || undefined,
  }
}

function buildPlanRequest({ plan: { name, destination, itinerary, planId } }: PlanAnswer): SaveItineraryRequest {
  if (!itinerary) throw new RefusedError(t('planner.noDetails'))
  const itineraryJson = JSON.stringify(itinerary)
  return {
    title: name ?? itinerary.title ?? t('planner.plan'),
    destination: destination ?? itinerary.route?.destination ?? t('planner.trip'),
    totalDays: estimateItineraryDays(itinerary),
    budget: itinerary.route?.budget ?? itinerary.budget ?? 0,
    itineraryJson,
    itineraryHash: hashCode(itineraryJson),
    planType: 'AI',
    planId,
  }
}

/** Builds the request to save what the user sees: either the tours or the plan. */
const buildSaveRequest = (presentation: AnswerPresentation) =>
  presentation.tour && isTourActive(presentation)
    ? buildTourRequest(presentation.tour)
    : buildPlanRequest(presentation.ai!)

/** Identifies saved tours by their products alone: their titles may be in the app's language, which can change. */
const getContentHash = ({ planType, itineraryJson, itineraryHash }: SaveItineraryRequest) =>
  planType === 'TOUR' ? hashCode(JSON.stringify(JSON.parse(itineraryJson).products)) : itineraryHash

const buildKey = () => `saved_trips_${userId.value}` as const
/**
 * Returns the ids of the itineraries that the user has saved on the server from this phone, by the hash of their
 * content.
 */
const getSavedTripIds = () => storage.getItem(buildKey()) || {}
/** How many itineraries were saved since the app was started. Makes `getSavedTripId` reactive. */
const savedCount = ref(0)

/** Saves the tours or the plan that the user sees on the server, and returns the id of the new itinerary. */
export async function saveTrip(presentation: AnswerPresentation) {
  const request = buildSaveRequest(presentation)
  const id = await saveItinerary(request)
  storage.setItem(buildKey(), { ...getSavedTripIds(), [getContentHash(request)]: id })
  savedCount.value++
  return id
}

/**
 * Returns the id of the itinerary on the server if the user has already saved these tours or this plan from this phone,
 * otherwise undefined.
 */
export function getSavedTripId(presentation: AnswerPresentation) {
  void savedCount.value
  try {
    const request = buildSaveRequest(presentation)
    const ids = getSavedTripIds()
    // older versions stored tours by the hash with their titles
    return ids[getContentHash(request)] ?? ids[request.itineraryHash]
  } catch {
    // a plan without details cannot have been saved
    return undefined
  }
}
