import type { TravelProduct } from '@/api/travel'
import { action, actionCancel } from '@/api/user'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showToast } from '@/utils/screen/dialogs'
import { getErrorMessage, isRefused, mayHaveArrived, RefusedError } from '@/utils/server/errors'
import { toLogin } from '@/utils/server/session'
import { getTourId } from './openTour'

type Tour = Pick<Partial<TravelProduct>, 'id' | 'productId' | 'favorite'>

/**
 * The user's changes to their favourite tours, kept while the app runs. Shared, so that a change appears on all
 * screens.
 */
const favorites = useOptimisticValues<boolean>(async (targetId, shouldBeFavorite) => {
  const response = await (shouldBeFavorite ? action : actionCancel)({
    actionType: 'FAVORITE',
    targetType: 'TRAVEL_PRODUCT',
    targetId,
  })
  if (response.code !== 200) throw new RefusedError(response.message || t('buyerList.actionFailed'))
})

/** Whether the tour is one of the user's favourites, including a change that is still being sent. */
export const isFavorite = (tour: Tour) => favorites.get(getTourId(tour) ?? '', tour.favorite === true)

/** Adds a tour to the user's favourites, or removes it. Guests are sent to the sign-in. */
export async function toggleFavorite(tour: Tour) {
  const id = getTourId(tour)
  if (!useAppStore().isLogin) return toLogin()
  if (id === undefined) return
  const shouldBeFavorite = !isFavorite(tour)
  try {
    await favorites.set(id, shouldBeFavorite, !shouldBeFavorite)
    // no toast if the user has tapped again meanwhile
    if (shouldBeFavorite === isFavorite(tour))
      showToast({
        text: t(shouldBeFavorite ? 'commons.collectionSuccess' : 'commons.unfavoriteSuccess'),
        icon: 'success',
        duration: 1500,
      })
  } catch (error) {
    showToast(isRefused(error) || mayHaveArrived(error) ? getErrorMessage(error) : t('buyerList.networkError'))
  }
}
