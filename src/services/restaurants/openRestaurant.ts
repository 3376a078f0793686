import type { RestaurantFilter, RestaurantSummary, SpecialFilter } from '@/api/restaurant'
import { openPage } from '@/utils/screen/pageStack'
import { clearOnUserChange } from '@/utils/storage/personal'

let lastOpened: RestaurantSummary | undefined
clearOnUserChange(() => (lastOpened = undefined))

/** Returns the list's data of the last opened restaurant, shown until its page has loaded. */
export const getRestaurantPreview = (rid?: string) => (String(lastOpened?.rid) === rid ? lastOpened : undefined)

/** Opens a restaurant's page and passes on the filter of the list. */
export function openRestaurant(restaurant: RestaurantSummary, filter: RestaurantFilter | SpecialFilter) {
  lastOpened = restaurant
  openPage('/pages/restaurants/restaurant_detail/index', { rid: restaurant.rid, where: JSON.stringify(filter) })
}
