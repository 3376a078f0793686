import type { TravelProduct } from '@/api/travel'
import { t } from '@/locale/translator'

/** What lists and screens show of a travel product, whatever the product lacks. */
type Tour = Partial<TravelProduct>

/** Stands in where a tour has no picture. */
export const NO_PICTURE = '/static/images/default-trip.jpg'

export const picturesOf = ({ images = [], imageList = [], image }: Tour) => [images, imageList, image ? [image] : []].find(pictures => pictures.length) ?? []

/** "IST7D6N" lasts seven days. Without such a code the record's own days count; a tour that names none lasts five. */
export function lengthOf({ productCode = '', days, nights }: Tour) {
  const coded = Number(/(\d+)D/.exec(productCode)?.[1] ?? 0)
  const known = coded || days || 5
  return { days: known, nights: (!coded && nights) || known - 1 }
}

/** For the small cards on Home. */
export function stripTitle(tour: Tour) {
  const city = tour.cityName || t('homeTripList.destination')
  return tour.title || tour.productName || `${city}${lengthOf(tour).days}${t('homeTripList.daysSuffix')}`
}
