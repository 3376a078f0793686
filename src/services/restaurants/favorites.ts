import { favorite, type Id } from '@/api/restaurant'
import { maybePromptReview } from '@/services/rating/maybePromptReview'
import { useOptimisticValues } from '@/utils/load/optimisticValues'

interface Restaurant {
  rid: Id
  isFavorite?: boolean
}

/**
 * The user's changes to their favourite restaurants, kept while the app runs. Shared, so that a change appears on all
 * screens.
 */
const favorites = useOptimisticValues<boolean>((rid, shouldBeFavorite) => favorite({ rid, favorite: shouldBeFavorite }))

/** Whether the restaurant is one of the user's favourites, including a change that is still being sent. */
export const isFavorite = ({ rid, isFavorite }: Restaurant) => favorites.get(rid, isFavorite === true)

/**
 * Adds a restaurant to the user's favourites or removes it. Screens show the change at once; if the request fails, it
 * is undone and the error thrown.
 */
export const setFavorite = (restaurant: Restaurant, shouldBeFavorite: boolean) =>
  favorites.set(restaurant.rid, shouldBeFavorite, isFavorite(restaurant))

/** Adds a restaurant to the user's favourites, or removes it. Shows no errors. */
export async function toggleFavorite(restaurant: Restaurant) {
  const shouldBeFavorite = !isFavorite(restaurant)
  try {
    await setFavorite(restaurant, shouldBeFavorite)
  } catch (error) {
    return console.warn('[Favorites] Not changed:', restaurant.rid, error)
  }
  if (shouldBeFavorite && isFavorite(restaurant)) void maybePromptReview('favorite')
}
