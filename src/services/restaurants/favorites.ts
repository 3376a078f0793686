import { reactive, watch } from 'vue'
import { favorite, type Id } from '@/api/restaurant'
import { token } from '@/utils/server/session'
import { enjoyed } from '@/services/rating/enjoyed'

interface Restaurant {
  rid: Id
  isFavorite?: boolean
}

/** What the user changed since the lists arrived: a restaurant has the same heart on every screen. */
const changed = reactive(new Map<string, boolean>())
watch(token, () => changed.clear())

export const isFavorite = ({ rid, isFavorite }: Restaurant) => changed.get(String(rid)) ?? isFavorite === true

/** The heart turns at once, and back when the server refuses. */
export async function changeFavorite(restaurant: Restaurant, wanted = !isFavorite(restaurant)) {
  const key = String(restaurant.rid)
  changed.set(key, wanted)
  try {
    await favorite({ rid: restaurant.rid, favorite: wanted })
  } catch (failure) {
    // a later tap has said otherwise in the meantime
    if (changed.get(key) === wanted) changed.set(key, !wanted)
    throw failure
  }
}

/** A tap on a heart. */
export async function toggleFavorite(restaurant: Restaurant) {
  const wanted = !isFavorite(restaurant)
  try {
    await changeFavorite(restaurant, wanted)
  } catch (failure) {
    return console.warn('[Favorites] Not changed:', restaurant.rid, failure)
  }
  if (wanted) void enjoyed('favorite')
}
