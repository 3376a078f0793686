import { getUserRestaurantsFavoriteList, type RestaurantSummary } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { setFavorite, isFavorite } from '@/services/restaurants/favorites'
import { usePagedList } from '@/utils/load/pagedList'
import { showToast } from '@/utils/screen/dialogs'
import { getErrorMessage, mayHaveArrived } from '@/utils/server/errors'

const PAGE_SIZE = 8

/**
 * Loads the user's favorite restaurants. A restaurant that is removed on another page stays in the list, with an empty
 * heart, so that it can be added again.
 */
export function useFavoriteRestaurants() {
  const list = usePagedList((page, signal) => getUserRestaurantsFavoriteList({ page, limit: PAGE_SIZE }, signal), {
    limit: PAGE_SIZE,
    key: ({ rid }) => rid,
    isRemovedOnServer: restaurant => !isFavorite(restaurant),
    refetchOnShow: true,
  })

  async function toggleFavorite(restaurant: RestaurantSummary) {
    const wasFavorite = isFavorite(restaurant)
    const change = setFavorite(restaurant, !wasFavorite)
    try {
      await (wasFavorite ? list.removeOptimistically(restaurant, change) : change)
    } catch (error) {
      console.error('[Collect]', error)
      showToast(
        mayHaveArrived(error)
          ? getErrorMessage(error)
          : t(wasFavorite ? 'errors.uncollectFailed' : 'errors.collectFailed'),
      )
    }
  }

  return { list, toggleFavorite }
}
