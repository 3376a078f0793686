import type { TravelProduct } from '@/api/travel'
import { t, translator } from '@/locale/translator'
import { pluralizeWithCount } from '@/utils/text/units'

/** A tour as sent by the server, of which any field may be missing. */
type Tour = Partial<TravelProduct>

export const DEFAULT_TOUR_PICTURE = '/static/images/default-trip.jpg'

export const getTourPictures = ({ images = [], imageList = [], image }: Tour) => [
  ...new Set([images, imageList, image ? [image] : []].find(pictures => pictures.length)),
]

/**
 * Returns the number of days and nights. The product code has priority ("IST7D6N" means 7 days); without any
 * information, a tour has 5 days.
 */
export function getTourLength({ productCode = '', days, nights }: Tour) {
  const daysFromCode = Number(/(?:^|\D)(\d{1,3})D/.exec(productCode)?.[1] ?? 0)
  const totalDays = daysFromCode || days || 5
  return { days: totalDays, nights: (!daysFromCode && nights) || totalDays - 1 }
}

/** Returns the length for lists: "7D6N". Arabic has no such abbreviation, and its words depend on the number. */
export function formatTourLength(tour: Tour) {
  const { days, nights } = getTourLength(tour)
  if (translator.locale !== 'ar') return t('tripList.duration', { days, nights })
  return t('tripList.duration', {
    days: pluralizeWithCount(days, 'travelProductDetail.day', 'travelProductDetail.days'),
    nights: pluralizeWithCount(nights, 'travelProductDetail.night', 'travelProductDetail.nights'),
  })
}

/** Returns the title for the Home tab. Tours without a title get one made of the city and the number of days. */
export function getHomeTourTitle(tour: Tour) {
  const city = tour.cityName || t('homeTripList.destination')
  return tour.title || tour.productName || `${city}${getTourLength(tour).days}${t('homeTripList.daysSuffix')}`
}

/** Returns the title for the list of tours. Tours without a title get one such as "Baku 5 Day Culture Tour". */
export const getTourTitle = (tour: Tour) =>
  tour.title ||
  tour.productName ||
  `${tour.cityName ?? ''} ${getTourLength(tour).days}${t('tripList.day')}${t('tripList.cultureTour')}`
    .replace(/\s+/g, ' ')
    .trim()

/** Names of languages in which tours are guided. Other languages are shown by their code. */
const LANGUAGES: Record<string, string> = { zh: '中文', en: 'English', ar: 'العربية', ms: 'Bahasa Melayu' }

export const formatTourLanguages = ({ languages = [] }: Tour) =>
  languages
    .slice(0, 4)
    .map(code => LANGUAGES[code] ?? code)
    .join(' / ')

/** Whether the tour has a price; without one, it cannot be booked. */
export const hasPrice = ({ price = 0 }: Tour) => price > 0

/** Whether to show the price: only if the tour can be booked at present. */
export const isPriceShown = (tour: Tour) => tour.bookingStatus === 'ENABLED' && hasPrice(tour)

/** Returns the discount as a whole percentage, or 0. */
export const getDiscountPercent = ({ price = 0, originalPrice = 0 }: Tour) =>
  originalPrice > price ? Math.round(100 * (1 - price / originalPrice)) : 0

/** Returns the currency for display, booking and payment; the default is CNY. */
export const getTourCurrency = ({ currency }: Tour) => currency || 'CNY'
