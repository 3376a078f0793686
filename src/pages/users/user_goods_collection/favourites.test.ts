import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { favorite, getUserRestaurantsFavoriteList } from '@/api/restaurant'
import { shownToast } from '@/utils/screen/dialogs'
import { changeFavorite } from '@/services/restaurants/favorites'
import { useFavourites } from './favourites'

vi.mock('@/api/restaurant')

/** The favourites stored on the mocked server. */
let kept: number[]
const ok = { code: 200, data: undefined }
const settled = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  kept = Array.from({ length: 20 }, (_, index) => index + 1)
  shownToast.value = undefined
  vi.mocked(getUserRestaurantsFavoriteList).mockImplementation(async ({ page, limit }) => {
    const rows = kept.slice((page - 1) * limit, page * limit)
    await settled()
    return { ...ok, data: { list: rows.map(rid => ({ rid, name: `${rid}`, tags: [], isFavorite: true })) } }
  })
  vi.mocked(favorite).mockImplementation(async ({ rid }) => {
    await settled()
    kept = kept.filter(one => one !== rid)
    return ok
  })
})

const open = async () => {
  const favourites = effectScope().run(useFavourites)!
  await favourites.list.refetchInBackground()
  return { ...favourites, rids: () => favourites.list.items.map(({ rid }) => rid), drop: (rid: number) => favourites.toggle(favourites.list.items.find(row => row.rid === rid)!) }
}

test('no restaurant is skipped or shown twice after some were dropped, also while a page is on its way', async () => {
  const { list, drop, rids } = await open()
  await Promise.all([drop(2), drop(5)])
  const page = list.more()
  await drop(8)
  await page
  while (!list.state.ended) await list.more()
  expect(rids()).toEqual(kept)
  expect(kept).toHaveLength(17)
})

test('a drop that the server refuses brings the card back to its place', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(favorite).mockRejectedValue('Not now')
  const { drop, rids } = await open()
  const dropped = drop(11 - 8)
  expect(rids()).not.toContain(3)
  await dropped
  expect(rids()).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  expect(shownToast.value?.text).toMatch(/^Failed to remove/)
})

test('coming back adds what became a favourite meanwhile; the card of one that was dropped on another screen stays, on another phone it goes', async () => {
  const { list, rids } = await open()
  await changeFavorite({ rid: 4, isFavorite: true }, false)
  kept = [99, ...kept.filter(rid => rid !== 6)]
  await list.refetchInBackground()
  expect(rids()).toEqual([99, 1, 2, 3, 4, 5, 7, 8, 9])
  while (!list.state.ended) await list.more()
  expect(rids()).toEqual([99, 1, 2, 3, 4, ...kept.slice(4)])
})
