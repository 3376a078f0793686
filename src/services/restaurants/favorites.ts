import { favorite, type Id } from '@/api/restaurant'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { useOptimisticValues } from '@/utils/load/optimisticValues'

interface Restaurant {
  rid: Id
  isFavorite?: boolean
}

/** Favorites are shared between all screens. */
const favorites = useOptimisticValues<boolean>((rid, wanted) => favorite({ rid, favorite: wanted }))

export const isFavorite = ({ rid, isFavorite }: Restaurant) => favorites.get(rid, isFavorite === true)

/** Updates optimistically, and reverts if the request fails. */
export const changeFavorite = (restaurant: Restaurant, wanted: boolean) => favorites.set(restaurant.rid, wanted, isFavorite(restaurant))

export async function toggleFavorite(restaurant: Restaurant) {
  const wanted = !isFavorite(restaurant)
  try {
    await changeFavorite(restaurant, wanted)
  } catch (error) {
    return console.warn('[Favorites] Not changed:', restaurant.rid, error)
  }
  if (wanted && isFavorite(restaurant)) void maybePromptReview('favorite')
}
