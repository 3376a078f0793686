import type { Id, RestaurantFilter, SpecialFilter } from '@/api/restaurant'
import { openPage } from '@/utils/pageStack'
import { token, toLogin } from '@/utils/session'

/** A restaurant's detail, which goes on with the question that led there. Signed-out users sign in first. */
export function openRestaurant(rid: Id, where: RestaurantFilter | SpecialFilter) {
  if (!token.value) return toLogin()
  openPage('/pages/restaurants/restaurant_detail/index', { rid, where: JSON.stringify(where) })
}
