import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shownToast } from '@/utils/screen/dialogs'
import { goBack, openPage, openPages, closeAllAndOpen } from '@/utils/screen/pageStack'
import type { FollowUp } from '@/utils/screen/tips'
import { $util } from './util'

const paths = () => openPages.value.map(({ path }) => path.replace(/^\/pages\/|\/index$/g, ''))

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
  ['on to an address', '/pages/users/order_list/index?type=1', ['index', 'goods_list', 'users/order_list']],
  ['on to an address by its code', { tab: 5, url: '/pages/users/order_list/index' }, ['index', 'goods_list', 'users/order_list']],
  ['to a tab', { url: '/pages/index/index' }, ['index']],
])('a toast leads %s, once it has been read', (_, followUp, left) => {
  const before = paths()
  $util.Tips({ title: { code: 500, message: 'Sold out' } }, followUp)
  expect(shownToast.value?.text).toBe('Sold out')
  expect(paths()).toEqual(before)
  vi.runAllTimers()
  expect(paths()).toEqual(left)
})

test('a toast moves no other page than the one that it came from', () => {
  const called = vi.fn()
  $util.Tips({ title: 'Deleted' }, { tab: 3 })
  $util.Tips({ title: 'Saved' }, called)
  openPage('/pages/users/order_list/index')
  vi.runAllTimers()
  expect(paths()).toEqual(['index', 'goods_list', 'goods_details', 'users/order_list'])
  expect(called).toHaveBeenCalledOnce()

  $util.Tips({ title: 'Saved' }, called)
  goBack()
  vi.runAllTimers()
  expect(called).toHaveBeenCalledOnce()
})

test('amounts are computed on their decimal digits', () => {
  const { Add, Sub, Mul } = $util.$h
  expect([Add(0.1, 0.2), Sub('0.3', 0.1), Mul(1.15, 100), Add(undefined, 5), Add('?', 5)]).toEqual([0.3, 0.2, 115, 5, NaN])
})
