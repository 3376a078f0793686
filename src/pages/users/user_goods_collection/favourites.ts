import { getUserRestaurantsFavoriteList, type RestaurantSummary } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { changeFavorite, isFavorite } from '@/services/restaurants/favorites'
import { showToast } from '@/utils/screen/dialogs'
import { usePagedList } from '@/utils/load/pagedList'
import { quietly } from '@/utils/server/serverCall'

const LIMIT = 8

/**
 * The user's favourites. With each one that is dropped the server's later rows move up by a place: the next page is
 * counted from what is kept, so that none is skipped.
 */
export function useFavourites() {
  let next = 1
  /** Drops on their way, one after another. */
  let drops: Promise<unknown> = Promise.resolve()

  async function load(page: number, signal: AbortSignal) {
    if (page === 1) next = 1
    for (;;) {
      const before = drops
      await before
      const { data, ...reply } = await getUserRestaurantsFavoriteList({ page: next, limit: LIMIT }, signal)
      // rows may have moved while they were on their way
      if (drops !== before) continue
      next++
      return { ...reply, data: data?.list ?? [] }
    }
  }

  const list = usePagedList(load, { limit: LIMIT, key: ({ rid }) => rid, immediate: false })
  const countAnew = () => (next = Math.min(next, Math.floor(list.items.filter(isFavorite).length / LIMIT) + 1))

  async function drop(restaurant: RestaurantSummary) {
    const index = list.items.indexOf(restaurant)
    if (index < 0) return
    list.items = list.items.toSpliced(index, 1)
    if (!list.items.length && !list.state.ended) list.state.answered = false
    const change = changeFavorite(restaurant, false)
    drops = Promise.allSettled([drops, change]).then(countAnew)
    try {
      await change
    } catch (failure) {
      console.error('[Collect]', failure)
      list.items = list.items.toSpliced(index, 0, restaurant)
      showToast(t('errors.uncollectFailed'))
    }
  }

  async function keep(restaurant: RestaurantSummary) {
    await changeFavorite(restaurant, true).catch(failure => {
      console.error('[Collect]', failure)
      showToast(t('errors.collectFailed'))
    })
  }

  return {
    list,
    toggle: (restaurant: RestaurantSummary) => (isFavorite(restaurant) ? drop(restaurant) : keep(restaurant)),
    /** What became a favourite on another screen in the meantime joins the list at its end: nobody loses their place. */
    async renew() {
      if (list.state.loading) return
      if (!list.items.length) return list.refresh()
      const before = drops
      await before
      const { data } = await getUserRestaurantsFavoriteList({ page: 1, limit: LIMIT }, quietly())
      if (drops !== before) return
      const known = new Set(list.items.map(({ rid }) => rid))
      const added = (data?.list ?? []).filter(({ rid }) => !known.has(rid))
      // there may be more of them
      if (added.length === LIMIT) return list.refresh()
      list.items = [...list.items, ...added]
      countAnew()
    },
  }
}
