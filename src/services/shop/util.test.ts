import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shownToast } from '@/utils/screen/dialogs'
import { goBack, openPage, openPages, closeAllAndOpen } from '@/utils/screen/pageStack'
import type { FollowUp } from '@/utils/screen/tips'
import { $util } from './util'

const getPaths = () => openPages.value.map(({ path }) => path.replace(/^\/pages\/|\/index$/g, ''))

beforeEach(() => {
  vi.useFakeTimers()
  closeAllAndOpen('/pages/index/index')
  openPage('/pages/goods_list/index')
  openPage('/pages/goods_details/index')
})
afterEach(() => void vi.useRealTimers())

test.each<[string, FollowUp, string[]]>([
  ['one page back', { tab: 3 }, ['index', 'goods_list']],
  ['two pages back', { tab: 3, url: 2 }, ['index']],
  ['to a URL', '/pages/users/order_list/index?type=1', ['index', 'goods_list', 'users/order_list']],
  [
    'to a URL with the tab code 5',
    { tab: 5, url: '/pages/users/order_list/index' },
    ['index', 'goods_list', 'users/order_list'],
  ],
  ['to a tab', { url: '/pages/index/index' }, ['index']],
])('after the toast, Tips navigates %s', (_, followUp, expectedPaths) => {
  const pathsBefore = getPaths()
  $util.Tips({ title: { code: 500, message: 'Sold out' } }, followUp)
  expect(shownToast.value?.text).toBe('Sold out')
  expect(getPaths()).toEqual(pathsBefore)
  vi.runAllTimers()
  expect(getPaths()).toEqual(expectedPaths)
})

test('a covered page does not navigate after its toast, and a closed page runs no callback', () => {
  const callback = vi.fn()
  $util.Tips({ title: 'Deleted' }, { tab: 3 })
  $util.Tips({ title: 'Saved' }, callback)
  openPage('/pages/users/order_list/index')
  vi.runAllTimers()
  expect(getPaths()).toEqual(['index', 'goods_list', 'goods_details', 'users/order_list'])
  expect(callback).toHaveBeenCalledOnce()

  $util.Tips({ title: 'Saved' }, callback)
  goBack()
  vi.runAllTimers()
  expect(callback).toHaveBeenCalledOnce()
})

test('amounts are calculated without floating-point errors', () => {
  const { Add, Sub, Mul } = $util.$h
  expect([Add(0.1, 0.2), Sub('0.3', 0.1), Mul(1.15, 100), Add(undefined, 5), Add('?', 5)]).toEqual([
    0.3,
    0.2,
    115,
    5,
    NaN,
  ])
})
