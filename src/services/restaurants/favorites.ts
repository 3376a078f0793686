import { favorite, type Id } from '@/api/restaurant'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { useOptimisticValues } from '@/utils/load/optimisticValues'

interface Restaurant {
  rid: Id
  isFavorite?: boolean
}

/** Favorites are shared between all screens. */
const hearts = useOptimisticValues<boolean>((rid, wanted) => favorite({ rid, favorite: wanted }))

export const isFavorite = ({ rid, isFavorite }: Restaurant) => hearts.get(rid, isFavorite === true)

/** Updates optimistically, and reverts if the request fails. */
export const changeFavorite = (restaurant: Restaurant, wanted: boolean) => hearts.set(restaurant.rid, wanted, isFavorite(restaurant))

export async function toggleFavorite(restaurant: Restaurant) {
  const wanted = !isFavorite(restaurant)
  try {
    await changeFavorite(restaurant, wanted)
  } catch (failure) {
    return console.warn('[Favorites] Not changed:', restaurant.rid, failure)
  }
  if (wanted && isFavorite(restaurant)) void maybePromptReview('favorite')
}
