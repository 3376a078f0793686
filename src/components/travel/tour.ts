import type { TravelProduct } from '@/api/travel'
import { t } from '@/locale/translator'

/** What lists and screens show of a travel product, whatever the product lacks. */
type Tour = Partial<TravelProduct>

/** Stands in where a tour has no picture. */
export const DEFAULT_TOUR_PICTURE = '/static/images/default-trip.jpg'

export const getTourPictures = ({ images = [], imageList = [], image }: Tour) => [...new Set([images, imageList, image ? [image] : []].find(pictures => pictures.length))]

/** "IST7D6N" lasts seven days. Without such a code the record's own days count; a tour that names none lasts five. */
export function getTourLength({ productCode = '', days, nights }: Tour) {
  const coded = Number(/(?:^|\D)(\d{1,3})D/.exec(productCode)?.[1] ?? 0)
  const known = coded || days || 5
  return { days: known, nights: (!coded && nights) || known - 1 }
}

/** For the small cards on Home. */
export function getShortTourTitle(tour: Tour) {
  const city = tour.cityName || t('homeTripList.destination')
  return tour.title || tour.productName || `${city}${getTourLength(tour).days}${t('homeTripList.daysSuffix')}`
}

/** A tour without a title is called by its place and its days. */
export const getTourTitle = (tour: Tour) =>
  tour.title || tour.productName || `${tour.cityName ?? ''} ${getTourLength(tour).days}${t('tripList.day')}${t('tripList.cultureTour')}`.replace(/\s+/g, ' ').trim()

/** What the list calls a guide's languages; the others go by their codes. */
const LANGUAGES: Record<string, string> = { zh: '中文', en: 'English', ar: 'العربية', ms: 'Bahasa Melayu' }

export const formatTourLanguages = ({ languages = [] }: Tour) =>
  languages
    .slice(0, 4)
    .map(code => LANGUAGES[code] ?? code)
    .join(' / ')

/** A tour without a price cannot be booked: it would cost nothing. */
export const hasPrice = ({ price = 0 }: Tour) => price > 0

/** Closed tours keep their price to themselves. */
export const isPriceShown = (tour: Tour) => tour.bookingStatus === 'ENABLED' && hasPrice(tour)

/** In whole percent; 0 where there is none. */
export const getDiscountPercent = ({ price = 0, originalPrice = 0 }: Tour) => (originalPrice > price ? Math.round(100 * (1 - price / originalPrice)) : 0)

/** What names no currency is booked and paid in yuan. */
export const getTourCurrency = ({ currency }: Tour) => currency || 'CNY'
