import type { TravelProduct } from '@/api/travel'
import { action, actionCancel } from '@/api/user'
import { t } from '@/locale/translator'
import { useAppStore } from '@/store/app'
import { useWishes } from '@/utils/load/wishes'
import { showToast } from '@/utils/screen/dialogs'
import { failureText, isRefused, RefusedError } from '@/utils/server/failure'
import { toLogin } from '@/utils/server/session'
import { idOf } from './openTour'

type Tour = Pick<Partial<TravelProduct>, 'id' | 'productId' | 'favorite'>

/** A tour has the same heart on every screen. */
const hearts = useWishes<boolean>(async (targetId, wanted) => {
  const reply = await (wanted ? action : actionCancel)({ actionType: 'FAVORITE', targetType: 'TRAVEL_PRODUCT', targetId })
  if (reply.code !== 200) throw new RefusedError(reply.message || t('buyerList.actionFailed'))
})

export const isFavorite = (tour: Tour) => hearts.of(idOf(tour) ?? '', tour.favorite === true)

/** A tap on the heart of a tour. */
export async function toggleFavorite(tour: Tour) {
  const id = idOf(tour)
  if (!useAppStore().isLogin) return toLogin()
  if (id === undefined) return
  const wanted = !isFavorite(tour)
  try {
    await hearts.wish(id, wanted, !wanted)
    // a later tap speaks for itself
    if (wanted === isFavorite(tour)) showToast({ text: t(wanted ? 'commons.collectionSuccess' : 'commons.unfavoriteSuccess'), icon: 'success', duration: 1500 })
  } catch (failure) {
    showToast(isRefused(failure) ? failureText(failure) : t('buyerList.networkError'))
  }
}
