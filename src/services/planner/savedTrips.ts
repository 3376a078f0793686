import { shallowRef } from 'vue'
import { saveItinerary, type PlannerProduct, type SaveItineraryRequest } from '@/api/tripPlan'
import { t } from '@/locale/translator'
import { Cache } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'
import { estimateItineraryDays, hashCode, isTourActive, type AiVariant, type Presentation, type TourVariant } from './answer'
import { RefusedError } from '@/utils/server/errors'

/** Returns 0 unless the price starts with a number: "from 899.5" counts as 0. */
const getPrice = ({ price }: PlannerProduct) => Number.parseFloat(String(price)) || 0

function buildTourRequest({ title, subtitle, products }: TourVariant): SaveItineraryRequest {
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

function buildPlanRequest({ plan: { name, destination, itinerary, planId } }: AiVariant): SaveItineraryRequest {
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

/** Only the variant that is shown is saved. */
const buildSaveRequest = (shown: Presentation) => (shown.tour && isTourActive(shown) ? buildTourRequest(shown.tour) : buildPlanRequest(shown.ai!))

const saved = shallowRef(Cache.get('saved_trips') ?? {})
clearOnUserChange(() => (saved.value = {}))

/** Saves the variant that is shown and returns the id of the new itinerary. */
export async function saveTrip(presentation: Presentation) {
  const request = buildSaveRequest(presentation)
  const id = await saveItinerary(request)
  saved.value = { ...saved.value, [request.itineraryHash]: id }
  Cache.set('saved_trips', saved.value)
  return id
}

/** Returns the itinerary id if the variant that is shown has already been saved on this phone. */
export function getSavedTripId(presentation: Presentation) {
  try {
    return saved.value[buildSaveRequest(presentation).itineraryHash]
  } catch {
    // a plan without details cannot have been saved
    return undefined
  }
}
