import type { RestaurantFilter, RestaurantSummary, SpecialFilter } from '@/api/restaurant'
import { openPage } from '@/utils/screen/pageStack'
import { clearOnUserChange } from '@/utils/storage/personal'

let lastOpened: RestaurantSummary | undefined
clearOnUserChange(() => (lastOpened = undefined))

/** What a list already knew of a restaurant: its detail begins with that. */
export const getRestaurantPreview = (rid?: string) => (String(lastOpened?.rid) === rid ? lastOpened : undefined)

/** Opens a restaurant's detail, which goes on with the question that led there. */
export function openRestaurant(restaurant: RestaurantSummary, filter: RestaurantFilter | SpecialFilter) {
  lastOpened = restaurant
  openPage('/pages/restaurants/restaurant_detail/index', { rid: restaurant.rid, where: JSON.stringify(filter) })
}
