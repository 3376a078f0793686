import type { TravelProduct } from '@/api/travel'
import { t } from '@/locale/translator'

/** "IST7D6N" lasts seven days; a product without a readable code counts as one of five. */
export const tripDays = (productCode = '') => Number(/(\d+)D/.exec(productCode)?.[1] ?? 5)

/** What a small card shows of a travel product, whatever the product lacks. */
export function tripCard(trip: TravelProduct) {
  const cityName = trip.cityName || t('homeTripList.destination')
  return {
    id: trip.id ?? trip.productId,
    cityName,
    picture: (trip.images ?? trip.imageList ?? [])[0],
    title: trip.title || trip.productName || `${cityName}${tripDays(trip.productCode)}${t('homeTripList.daysSuffix')}`,
  }
}
