import type { AiPlan, Itinerary, PlannerProduct, PlannerRestaurant, TripResult } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { formatDays } from './times'

interface Variant {
  /** Identifies the variant in `Presentation.active`. */
  key: string
  title: string
  subtitle: string
  /** A line beneath the titles. */
  hint: string
}
export type TourVariant = Variant & { products: PlannerProduct[] }
export type AiVariant = Variant & { plan: AiPlan }

/** An answer can contain tours to book, a day-by-day plan, or both for the user to choose from. */
export interface Presentation {
  tour?: TourVariant
  ai?: AiVariant
  /** The key of the variant that is shown. */
  active: string
}

export interface AssistantAnswer {
  text: string
  presentation?: Presentation
  restaurants: PlannerRestaurant[]
}

/** Returns a signed 32-bit hash that is the same on every device. */
export function hashCode(text: string) {
  let value = 0
  for (let index = 0; index < text.length; index++) value = (Math.imul(value, 31) + text.charCodeAt(index)) | 0
  return String(value)
}

const countDistinctDays = ({ spots }: Itinerary) => new Set(spots.flatMap(({ dayRange }) => dayRange)).size

export function estimateItineraryDays(itinerary: Itinerary) {
  const { totalDays, days, route } = itinerary
  return totalDays || (Array.isArray(days) ? days.length : days) || route?.totalDays || countDistinctDays(itinerary) || 1
}

function buildTourPresentation({ tourRecommendations: given, recommendedProducts, itineraryData }: TripResult): TourVariant | undefined {
  const products = given?.products ?? recommendedProducts ?? []
  if (!products.length) return undefined
  const place = itineraryData?.route?.destination
  return {
    key: given?.selectionKey ?? 'tour',
    title: given?.title ?? (place ? t('planner.toursTo', { place }) : t('planner.tours')),
    subtitle: given?.subtitle ?? t('planner.toursForYou'),
    hint: given?.selectionHint ?? t('planner.tourHint'),
    products,
  }
}

/** Creates a plan for an itinerary that the server sent without one. */
function buildPlan(itinerary: Itinerary, halalRestaurants: PlannerRestaurant[]): AiPlan {
  const { title, route, spots, weatherInfo } = itinerary
  const highlightSpots = [...new Set(spots.flatMap(({ name }) => name ?? []))].slice(0, 4)
  const days = route?.totalDays || countDistinctDays(itinerary)
  return {
    planId: `ai-${hashCode(JSON.stringify(itinerary))}`,
    name: title ?? t('planner.plan'),
    summary: highlightSpots.join(' · ') || title || t('planner.planSummary'),
    duration: days ? formatDays(days) : undefined,
    highlightSpots,
    itinerary,
    halalRestaurants,
    hasHalalOptions: halalRestaurants.length > 0,
    hasWeather: Boolean(weatherInfo ?? spots.some(spot => spot.weatherInfo)),
    mapPoints: spots.flatMap(({ name, location, dayRange }) => (location ? [{ ...location, name, day: dayRange[0] }] : [])),
    destination: route?.destination,
  }
}

function buildAiPresentation(result: TripResult): AiVariant | undefined {
  const { aiPlan: given, recommendedRestaurants = [] } = result
  const itinerary = result.itineraryData ?? result.itinerary
  const ready = given?.available ? given.plans[0] : undefined
  if (ready) {
    return {
      key: given!.selectionKey ?? 'ai',
      title: given!.title ?? t('planner.plan'),
      subtitle: given!.subtitle ?? '',
      hint: given!.selectionHint ?? t('planner.planHint'),
      plan: { ...ready, itinerary: ready.itinerary ?? itinerary },
    }
  }
  if (!itinerary) return undefined
  const plan = buildPlan(itinerary, recommendedRestaurants)
  return { key: 'ai', title: plan.name!, subtitle: plan.duration ?? '', hint: t('planner.planHint'), plan }
}

/** Converts a response for display in the conversation. If there are tours, they are shown first. */
export function normalizeAssistantPayload(result: TripResult): AssistantAnswer {
  const tour = buildTourPresentation(result)
  const ai = buildAiPresentation(result)
  const active = (tour ?? ai)?.key
  const restaurants = result.recommendedRestaurants ?? []
  const text = result.guidanceMessage ?? result.text ?? result.content
  return {
    text: text ?? (active || restaurants.length ? '' : t('planner.noResponse')),
    presentation: active === undefined ? undefined : { tour, ai, active },
    restaurants,
  }
}

export const isTourActive = ({ tour, active }: Presentation) => tour?.key === active
