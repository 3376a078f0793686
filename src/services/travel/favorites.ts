import type { TravelProduct } from '@/api/travel'
import { action, actionCancel } from '@/api/user'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showToast } from '@/utils/screen/dialogs'
import { getErrorMessage, isRefused, RefusedError } from '@/utils/server/errors'
import { toLogin } from '@/utils/server/session'
import { getTourId } from './openTour'

type Tour = Pick<Partial<TravelProduct>, 'id' | 'productId' | 'favorite'>

/** Favorites are shared between all screens. */
const favorites = useOptimisticValues<boolean>(async (targetId, wanted) => {
  const reply = await (wanted ? action : actionCancel)({ actionType: 'FAVORITE', targetType: 'TRAVEL_PRODUCT', targetId })
  if (reply.code !== 200) throw new RefusedError(reply.message || t('buyerList.actionFailed'))
})

export const isFavorite = (tour: Tour) => favorites.get(getTourId(tour) ?? '', tour.favorite === true)

export async function toggleFavorite(tour: Tour) {
  const id = getTourId(tour)
  if (!useAppStore().isLogin) return toLogin()
  if (id === undefined) return
  const wanted = !isFavorite(tour)
  try {
    await favorites.set(id, wanted, !wanted)
    // no toast if the user has tapped again meanwhile
    if (wanted === isFavorite(tour)) showToast({ text: t(wanted ? 'commons.collectionSuccess' : 'commons.unfavoriteSuccess'), icon: 'success', duration: 1500 })
  } catch (error) {
    showToast(isRefused(error) ? getErrorMessage(error) : t('buyerList.networkError'))
  }
}
