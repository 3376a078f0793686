import type { AiPlan, PlannerItinerary, PlannerProduct, PlannerRestaurant, AssistantResponse } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { formatDays } from './times'

interface AnswerVariant {
  /** Identifies the variant, to select which one is shown. */
  key: string
  title: string
  subtitle: string
  /** A line below title and subtitle. */
  hint: string
}
/** Recommended tours. */
export type TourAnswer = AnswerVariant & { products: PlannerProduct[] }
/** A generated day-by-day plan. */
export type PlanAnswer = AnswerVariant & { plan: AiPlan }

/**
 * What the assistant proposes: tours to book, a day-by-day plan, or both. If both, the user can switch between them.
 */
export interface AnswerPresentation {
  tour?: TourAnswer
  ai?: PlanAnswer
  /** The key of the variant that the user sees. */
  active: string
}

/** The assistant's response as the conversation shows it. */
export interface DisplayedAnswer {
  text: string
  presentation?: AnswerPresentation
  restaurants: PlannerRestaurant[]
}

/** Returns a 32-bit hash of a text as a decimal number, which is the same on every phone. */
export function hashCode(text: string) {
  let value = 0
  for (let index = 0; index < text.length; index++) value = (Math.imul(value, 31) + text.charCodeAt(index)) | 0
  return String(value)
}

const countDistinctDays = ({ spots }: PlannerItinerary) => new Set(spots.flatMap(({ dayRange }) => dayRange)).size

/** Returns how many days a trip takes. Itineraries have this number in different fields. */
export function estimateItineraryDays(itinerary: PlannerItinerary) {
  const { totalDays, days, route } = itinerary
  return (
    totalDays || (Array.isArray(days) ? days.length : days) || route?.totalDays || countDistinctDays(itinerary) || 1
  )
}

function buildTourAnswer({
  tourRecommendations: tours,
  recommendedProducts,
  itineraryData,
}: AssistantResponse): TourAnswer | undefined {
  const products = tours?.products ?? recommendedProducts ?? []
  if (!products.length) return undefined
  const place = itineraryData?.route?.destination
  return {
    key: tours?.selectionKey ?? 'tour',
    title: tours?.title ?? (place ? t('planner.toursTo', { place }) : t('planner.tours')),
    subtitle: tours?.subtitle ?? t('planner.toursForYou'),
    hint: tours?.selectionHint ?? t('planner.tourHint'),
    products,
  }
}

/** Creates a plan from an itinerary, if the assistant has sent only that. */
function buildPlan(itinerary: PlannerItinerary, halalRestaurants: PlannerRestaurant[]): AiPlan {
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
    mapPoints: spots.flatMap(({ name, location, dayRange }) =>
      location ? [{ ...location, name, day: dayRange[0] }] : [],
    ),
    destination: route?.destination,
  }
}

function buildPlanAnswer(result: AssistantResponse): PlanAnswer | undefined {
  const { aiPlan, recommendedRestaurants = [] } = result
  const itinerary = result.itineraryData ?? result.itinerary
  const providedPlan = aiPlan?.available ? aiPlan.plans[0] : undefined
  if (providedPlan) {
    return {
      key: aiPlan!.selectionKey ?? 'ai',
      title: aiPlan!.title ?? t('planner.plan'),
      subtitle: aiPlan!.subtitle ?? '',
      hint: aiPlan!.selectionHint ?? t('planner.planHint'),
      plan: { ...providedPlan, itinerary: providedPlan.itinerary ?? itinerary },
    }
  }
  if (!itinerary) return undefined
  const plan = buildPlan(itinerary, recommendedRestaurants)
  return { key: 'ai', title: plan.name!, subtitle: plan.duration ?? '', hint: t('planner.planHint'), plan }
}

/** Converts the assistant's response for display. If there are both tours and a plan, the user first sees the tours. */
export function normalizeAssistantPayload(result: AssistantResponse): DisplayedAnswer {
  const tour = buildTourAnswer(result)
  const ai = buildPlanAnswer(result)
  const active = (tour ?? ai)?.key
  const restaurants = result.recommendedRestaurants ?? []
  const text = result.guidanceMessage ?? result.text ?? result.content
  return {
    text: text ?? (active || restaurants.length ? '' : t('planner.noResponse')),
    presentation: active === undefined ? undefined : { tour, ai, active },
    restaurants,
  }
}

/** Whether the user sees the tours, not the plan. */
export const isTourActive = ({ tour, active }: AnswerPresentation) => tour?.key === active
