import { getUserRestaurantsFavoriteList, type RestaurantSummary } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { changeFavorite, isFavorite } from '@/services/restaurants/favorites'
import { usePagedList } from '@/utils/load/pagedList'
import { showToast } from '@/utils/screen/dialogs'

const LIMIT = 8

/** The user's favourites. One removed on another screen keeps its card, with an empty heart. */
export function useFavourites() {
  const list = usePagedList((page, signal) => getUserRestaurantsFavoriteList({ page, limit: LIMIT }, signal), {
    limit: LIMIT,
    key: ({ rid }) => rid,
    hasLeft: restaurant => !isFavorite(restaurant),
    refetchOnShow: true,
  })

  async function toggle(restaurant: RestaurantSummary) {
    const isFavourite = isFavorite(restaurant)
    const change = changeFavorite(restaurant, !isFavourite)
    try {
      await (isFavourite ? list.removeOptimistically(restaurant, change) : change)
    } catch (error) {
      console.error('[Collect]', error)
      showToast(t(isFavourite ? 'errors.uncollectFailed' : 'errors.collectFailed'))
    }
  }

  return { list, toggle }
}
