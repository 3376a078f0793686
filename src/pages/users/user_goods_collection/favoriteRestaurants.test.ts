import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { favorite, getUserRestaurantsFavoriteList } from '@/api/restaurant'
import { shownToast } from '@/utils/screen/dialogs'
import { setFavorite } from '@/services/restaurants/favorites'
import { useFavoriteRestaurants } from './favoriteRestaurants'

vi.mock('@/api/restaurant')

/** Ids of the favorite restaurants on the mocked server. */
let favoriteIds: number[]
const ok = { code: 200, data: undefined }
const waitForNextTask = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  favoriteIds = Array.from({ length: 20 }, (_, index) => index + 1)
  shownToast.value = undefined
  vi.mocked(getUserRestaurantsFavoriteList).mockImplementation(async ({ page, limit }) => {
    const rows = favoriteIds.slice((page - 1) * limit, page * limit)
    await waitForNextTask()
    return { ...ok, data: { list: rows.map(rid => ({ rid, name: `${rid}`, tags: [], isFavorite: true })) } }
  })
  vi.mocked(favorite).mockImplementation(async ({ rid }) => {
    await waitForNextTask()
    favoriteIds = favoriteIds.filter(id => id !== rid)
    return ok
  })
})

const openFavorites = async () => {
  const favorites = effectScope().run(useFavoriteRestaurants)!
  await favorites.list.refetchInBackground()
  return {
    ...favorites,
    rids: () => favorites.list.items.map(({ rid }) => rid),
    removeFavorite: (rid: number) => favorites.toggleFavorite(favorites.list.items.find(row => row.rid === rid)!),
  }
}

test('no restaurant is skipped or shown twice if some are removed, even while a page is being loaded', async () => {
  const { list, removeFavorite, rids } = await openFavorites()
  await Promise.all([removeFavorite(2), removeFavorite(5)])
  const page = list.more()
  await removeFavorite(8)
  await page
  while (!list.state.ended) await list.more()
  expect(rids()).toEqual(favoriteIds)
  expect(favoriteIds).toHaveLength(17)
})

test('if the server refuses to remove a favorite, its card returns to its place', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(favorite).mockRejectedValue('Not now')
  const { removeFavorite, rids } = await openFavorites()
  const removal = removeFavorite(3)
  expect(rids()).not.toContain(3)
  await removal
  expect(rids()).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  expect(shownToast.value?.text).toMatch(/^Failed to remove/)
})

test('a reload adds new favorites; one removed on another page stays visible, one removed on another phone does not', async () => {
  const { list, rids } = await openFavorites()
  await setFavorite({ rid: 4, isFavorite: true }, false)
  favoriteIds = [99, ...favoriteIds.filter(rid => rid !== 6)]
  await list.refetchInBackground()
  expect(rids()).toEqual([99, 1, 2, 3, 4, 5, 7, 8, 9])
  while (!list.state.ended) await list.more()
  expect(rids()).toEqual([99, 1, 2, 3, 4, ...favoriteIds.slice(4)])
})
