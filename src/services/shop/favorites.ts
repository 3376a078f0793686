import { collectAdd, collectAll, collectDel } from '@/api/product'
import { useAppStore } from '@/store/app'
import { useOptimisticValues } from '@/utils/load/optimisticValues'
import { showError } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'
import { toLogin } from '@/utils/server/session'

/** Favorites are shared between a product's page and its promotions. */
const favorites = useOptimisticValues<boolean>((id, wanted) => (wanted ? collectAdd : collectDel)(id))

export const isCollected = (id: Id, otherwise = false) => favorites.get(id, otherwise)

export async function toggleCollected(id: Id, before = false) {
  if (!useAppStore().isLogin) return toLogin()
  const wanted = !isCollected(id, before)
  await favorites.set(id, wanted, !wanted).catch(showError)
}

/** Adds several products to the favorites. */
export async function collectProducts(ids: Id[]) {
  await collectAll(ids)
  for (const id of ids) favorites.setConfirmed(id, true)
}
