import type { RestaurantFilter, RestaurantSummary, SpecialFilter } from '@/api/restaurant'
import { openPage } from '@/utils/screen/pageStack'
import { forgetWithUser } from '@/utils/storage/personal'

let lastOpened: RestaurantSummary | undefined
forgetWithUser(() => (lastOpened = undefined))

/** What a list already knew of a restaurant: its detail begins with that. */
export const glimpseOf = (rid?: string) => (String(lastOpened?.rid) === rid ? lastOpened : undefined)

/** Opens a restaurant's detail, which goes on with the question that led there. */
export function openRestaurant(restaurant: RestaurantSummary, where: RestaurantFilter | SpecialFilter) {
  lastOpened = restaurant
  openPage('/pages/restaurants/restaurant_detail/index', { rid: restaurant.rid, where: JSON.stringify(where) })
}
