import { beforeEach, expect, test, vi } from 'vitest'
import { leaveApp } from '@/platform/backKey'
import {
  addressOf,
  followLink,
  goBack,
  onBackClose,
  openAddress,
  openPage,
  openPages,
  replacePage,
  restartAt,
  returnTo,
  switchTab,
  takePlaceOf,
  topPage,
  userGoesBack,
} from './pageStack'

vi.mock('@/platform/backKey', () => ({ leaveApp: vi.fn(), onBackKey: vi.fn() }))

const paths = () => openPages.value.map(({ path }) => path.replace(/^\/pages\/|\/index$/g, ''))
beforeEach(() => restartAt('/pages/index/index'))

test('the back key closes a dialog, then the page, leads Home from another tab, and leaves the app from there', () => {
  switchTab('/pages/travel/index')
  openPage('/pages/city_list/index')
  const closed = vi.fn()
  const gone = onBackClose(closed)
  userGoesBack()
  expect(closed).toHaveBeenCalledOnce()
  expect(paths()).toEqual(['index', 'travel', 'city_list'])
  gone()
  userGoesBack()
  expect(topPage()?.path).toBe('/pages/travel/index')
  userGoesBack()
  expect(topPage()?.path).toBe('/pages/index/index')
  expect(leaveApp).not.toHaveBeenCalled()
  userGoesBack()
  expect(leaveApp).toHaveBeenCalledOnce()
})

test('pages are closed, replaced and left for a tab', () => {
  openPage('/pages/city_list/index')
  openPage('/pages/common/agreement')
  goBack(0)
  replacePage('/pages/users/terms_use/index')
  expect(paths()).toEqual(['index', 'city_list', 'users/terms_use'])
  switchTab('/pages/user/index')
  expect([paths(), topPage()?.path]).toEqual([['index', 'user'], '/pages/user/index'])
  goBack()
  expect(topPage()?.path).toBe('/pages/index/index')
  for (const [alone, tab] of [
    ['/pages/users/login/index', 'index'],
    ['/pages/travel/post-detail/index', 'travel'],
  ] as const) {
    restartAt(alone)
    goBack()
    expect(paths()).toEqual([tab])
  }
})

test('two screens that lead to one another do not pile up', () => {
  returnTo('/pages/users/login/index')
  const login = topPage()
  openPage('/pages/users/register/index')
  returnTo('/pages/users/login/index')
  expect([paths(), topPage()]).toEqual([['index', 'users/login'], login])
})

test('a screen that stands once comes back to view, and closes what gives way to it', () => {
  openPage('/pages/users/user_money/index')
  const wallet = topPage()
  openPage('/pages/users/user_payment/index')
  replacePage('/pages/users/user_money/index')
  expect([paths(), topPage()]).toEqual([['index', 'users/user_money'], wallet])
})

test('values pass through an address unchanged, and one written by others is read as well as can be', () => {
  const type = 'a&b=c%20 ?#+é/中'
  const address = addressOf({ path: '/pages/common/agreement', query: { type } })
  openAddress(address)
  expect(topPage()?.query).toEqual({ type })
  openAddress('pages/common/agreement?type=50%&lang=en=us')
  expect(topPage()?.query).toEqual({ type: '50%', lang: 'en=us' })
})

test.each([
  ['/pages/goods_details/index?id=1&spread=7', { id: '1', spread: '7' }],
  ['/pages/activity/goods_combination_status/index?id=11&combinationId=1&spread=7', { id: '11', combinationId: '1', spread: '7' }],
  ['/pages/activity/goods_combination_details/index?id=1&spread=7', { id: '1', spread: '7' }],
  ['/pages/activity/goods_bargain_details/index?id=9&startBargainUid=1&storeBargainId=5', { id: '9', startBargainUid: '1', storeBargainId: '5' }],
  ['/pages/common/agreement?type=termsOfUse', { type: 'termsOfUse' }],
  ['/pages/paypal/callback/index?internalOrderId=4&token=5&status=cancelled', { internalOrderId: '4', token: '5', status: 'cancelled' }],
  ['/pages/goods_list/index?cid=1&title=Certified&unheardOf=1', { cid: '1' }],
  ['/pages/users/order_confirm/index?order_type=existing_order&orderId=9', {}],
  ['/pages/travel/chat/index?query=Hello&autoSend=true', {}],
])('the link %s sets no more than %j', (link, query) => {
  followLink(link)
  expect(topPage()?.query).toEqual(query)
})

test('a secret value reaches the page, and no address of it', () => {
  openPage('/pages/users/order_confirm/index', { order_type: 'tour_booking', order_data: 'A48201936' })
  expect(topPage()?.query.order_data).toBe('A48201936')
  expect(addressOf(topPage()!)).toBe('/pages/users/order_confirm/index?order_type=tour_booking')
})

test('a page that is done gives way where it stands, under what was opened over it; a closed one brings nothing back', () => {
  openPage('/pages/order_pay_status/index', { order_id: 1 })
  openPage('/pages/users/order_confirm/index')
  const [former, checkout] = openPages.value.slice(-2)
  openPage('/pages/paypal/callback/index')
  takePlaceOf([former!, checkout!], '/pages/order_pay_status/index', { order_id: 2 })
  expect(openPages.value.slice(-2).map(({ query, path }) => query.order_id ?? path)).toEqual(['2', '/pages/paypal/callback/index'])
  const before = openPages.value
  takePlaceOf([checkout!], '/pages/order_pay_status/index')
  expect(openPages.value).toEqual(before)
})
