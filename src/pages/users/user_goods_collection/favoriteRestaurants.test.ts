import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { favorite, getUserRestaurantsFavoriteList } from '@/api/restaurant'
import { shownToast } from '@/utils/screen/dialogs'
import { setFavorite } from '@/services/restaurants/favorites'
import { NoResponseError, RefusedError } from '@/utils/server/errors'
import { useFavoriteRestaurants } from './favoriteRestaurants'

vi.mock('@/api/restaurant')

/** Ids of the favorite restaurants on the mocked server. */
let favoriteIds: number[]
const okResponse = { code: 200, data: undefined }
const waitForNextTask = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  favoriteIds = Array.from({ length: 20 }, (_, index) => index + 1)
  shownToast.value = undefined
  vi.mocked(getUserRestaurantsFavoriteList).mockImplementation(async ({ page, limit }) => {
    const rows = favoriteIds.slice((page - 1) * limit, page * limit)
    await waitForNextTask()
    return { ...okResponse, data: { list: rows.map(rid => ({ rid, name: `${rid}`, tags: [], isFavorite: true })) } }
  })
  vi.mocked(favorite).mockImplementation(async ({ rid }) => {
    await waitForNextTask()
    favoriteIds = favoriteIds.filter(id => id !== rid)
    return okResponse
  })
})

const openFavorites = async () => {
  const favorites = effectScope().run(useFavoriteRestaurants)!
  await favorites.list.refetchInBackground()
  return {
    ...favorites,
    getRids: () => favorites.list.items.map(({ rid }) => rid),
    removeFavorite: (rid: number) => favorites.toggleFavorite(favorites.list.items.find(row => row.rid === rid)!),
  }
}

test('removing favorites while a page is loading neither skips nor repeats restaurants', async () => {
  const { list, removeFavorite, getRids } = await openFavorites()
  await Promise.all([removeFavorite(2), removeFavorite(5)])
  const nextPage = list.more()
  await removeFavorite(8)
  await nextPage
  while (!list.state.ended) await list.more()
  expect(getRids()).toEqual(favoriteIds)
  expect(favoriteIds).toHaveLength(17)
})

test.each([
  { error: new RefusedError('Not now'), message: /^Failed to remove/ },
  // another tap could undo the change
  { error: new NoResponseError('Lost'), message: /may have arrived/ },
])('a favorite that cannot be removed returns to its place in the list: $error.message', async ({ error, message }) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(favorite).mockRejectedValue(error)
  const { removeFavorite, getRids } = await openFavorites()
  const removal = removeFavorite(3)
  expect(getRids()).not.toContain(3)
  await removal
  expect(getRids()).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  expect(shownToast.value?.text).toMatch(message)
})

test('a reload keeps a favorite that was removed on another page of the app, but not one removed on another phone', async () => {
  const { list, getRids } = await openFavorites()
  await setFavorite({ rid: 4, isFavorite: true }, false)
  favoriteIds = [99, ...favoriteIds.filter(rid => rid !== 6)]
  await list.refetchInBackground()
  expect(getRids()).toEqual([99, 1, 2, 3, 4, 5, 7, 8, 9])
  while (!list.state.ended) await list.more()
  expect(getRids()).toEqual([99, 1, 2, 3, 4, ...favoriteIds.slice(4)])
})
