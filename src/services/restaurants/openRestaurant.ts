import type { RestaurantFilter, RestaurantSummary, HomeRestaurantFilter } from '@/api/restaurant'
import { openPage } from '@/utils/screen/pageStack'
import { clearOnUserChange } from '@/utils/storage/personal'

let lastOpened: RestaurantSummary | undefined
clearOnUserChange(() => (lastOpened = undefined))

/** Returns what the list knows of the restaurant that was just opened. Its page shows this until it has loaded. */
export const getRestaurantPreview = (rid?: string) => (String(lastOpened?.rid) === rid ? lastOpened : undefined)

/**
 * Opens the page of a restaurant. It uses the list's `filter` to recommend similar restaurants, and the position in
 * `filter` to show the distance.
 */
export function openRestaurant(restaurant: RestaurantSummary, filter: RestaurantFilter | HomeRestaurantFilter) {
  lastOpened = restaurant
  openPage('/pages/restaurants/restaurant_detail/index', { rid: restaurant.rid, where: JSON.stringify(filter) })
}
