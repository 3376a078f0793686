import { collectAdd, collectAll, collectDel } from '@/api/product'
import { useAppStore } from '@/store/app'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'
import { toLogin } from '@/utils/server/session'

/**
 * The user's changes to their favourite products, kept while the app runs. Shared, so that a change appears on all
 * screens.
 */
const favorites = useOptimisticValues<boolean>((id, shouldBeFavorite) =>
  (shouldBeFavorite ? collectAdd : collectDel)(id),
)

/**
 * Whether the product is one of the user's favourites, including a change that is still being sent. `fallback` is the
 * state that the server returned with the product.
 */
export const isCollected = (id: Id, fallback = false) => favorites.get(id, fallback)

/** Adds a product to the user's favourites, or removes it. Guests are sent to the sign-in. */
export async function toggleCollected(id: Id, wasFavorite = false) {
  if (!useAppStore().isLogin) return toLogin()
  const shouldBeFavorite = !isCollected(id, wasFavorite)
  await favorites.set(id, shouldBeFavorite, !shouldBeFavorite).catch(showError)
}

/** Adds several products to the user's favourites. */
export async function addFavoriteProducts(ids: Id[]) {
  await collectAll(ids)
  for (const id of ids) favorites.setConfirmed(id, true)
}
