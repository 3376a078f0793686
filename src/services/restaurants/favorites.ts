import { favorite, type Id } from '@/api/restaurant'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { useOptimisticValues } from '@/utils/load/optimisticValues'

interface Restaurant {
  rid: Id
  isFavorite?: boolean
}

/** A restaurant has the same heart on every screen. */
const hearts = useOptimisticValues<boolean>((rid, wanted) => favorite({ rid, favorite: wanted }))

export const isFavorite = ({ rid, isFavorite }: Restaurant) => hearts.get(rid, isFavorite === true)

/** The heart turns at once, and back when the server refuses. */
export const changeFavorite = (restaurant: Restaurant, wanted: boolean) => hearts.set(restaurant.rid, wanted, isFavorite(restaurant))

/** A tap on a heart. */
export async function toggleFavorite(restaurant: Restaurant) {
  const wanted = !isFavorite(restaurant)
  try {
    await changeFavorite(restaurant, wanted)
  } catch (failure) {
    return console.warn('[Favorites] Not changed:', restaurant.rid, failure)
  }
  if (wanted && isFavorite(restaurant)) void maybePromptReview('favorite')
}
