import { beforeEach, expect, test, vi } from 'vitest'
import { leaveApp } from '@/platform/backKey'
import {
  closePages,
  toPageUrl,
  followLink,
  goBack,
  registerOverlay,
  openPageUrl,
  openPage,
  openPages,
  replacePage,
  closeAllAndOpen,
  goBackToOrOpen,
  switchTab,
  replacePages,
  getTopPage,
  handleBack,
} from './pageStack'

vi.mock('@/platform/backKey', () => ({ leaveApp: vi.fn(), onBackKey: vi.fn() }))

const paths = () => openPages.value.map(({ path }) => path.replace(/^\/pages\/|\/index$/g, ''))
beforeEach(() => closeAllAndOpen('/pages/index/index'))

test('going back closes a dialog, then the page, then returns to Home and finally leaves the app', () => {
  switchTab('/pages/travel/index')
  openPage('/pages/city_list/index')
  const closed = vi.fn()
  const gone = registerOverlay(closed)
  handleBack()
  expect(closed).toHaveBeenCalledOnce()
  expect(paths()).toEqual(['index', 'travel', 'city_list'])
  gone()
  handleBack()
  expect(getTopPage()?.path).toBe('/pages/travel/index')
  handleBack()
  expect(getTopPage()?.path).toBe('/pages/index/index')
  expect(leaveApp).not.toHaveBeenCalled()
  handleBack()
  expect(leaveApp).toHaveBeenCalledOnce()
})

test('pages can be closed, replaced and left for a tab', () => {
  openPage('/pages/city_list/index')
  openPage('/pages/common/agreement')
  goBack(0)
  replacePage('/pages/users/terms_use/index')
  expect(paths()).toEqual(['index', 'city_list', 'users/terms_use'])
  switchTab('/pages/user/index')
  expect([paths(), getTopPage()?.path]).toEqual([['index', 'user'], '/pages/user/index'])
  goBack()
  expect(getTopPage()?.path).toBe('/pages/index/index')
  for (const [alone, tab] of [
    ['/pages/users/login/index', 'index'],
    ['/pages/travel/post-detail/index', 'travel'],
  ] as const) {
    closeAllAndOpen(alone)
    goBack()
    expect(paths()).toEqual([tab])
  }
})

test('`closePages` also closes pages that are covered', () => {
  for (const path of ['/pages/city_list/index', '/pages/common/agreement', '/pages/users/terms_use/index'] as const)
    openPage(path)
  const [, , agreement, terms] = openPages.value
  closePages(terms!, 1)
  expect(paths()).toEqual(['index', 'city_list', 'common/agreement'])
  openPage('/pages/users/about_us/index')
  closePages(agreement!, 2)
  expect(paths()).toEqual(['index', 'users/about_us'])
})

test('`goBackToOrOpen` returns to a page that is already open', () => {
  goBackToOrOpen('/pages/users/login/index')
  const login = getTopPage()
  openPage('/pages/users/register/index')
  goBackToOrOpen('/pages/users/login/index')
  expect([paths(), getTopPage()]).toEqual([['index', 'users/login'], login])
})

test('a page with `singleInstance` is returned to instead of opened twice', () => {
  openPage('/pages/users/user_money/index')
  const wallet = getTopPage()
  openPage('/pages/users/user_payment/index')
  replacePage('/pages/users/user_money/index')
  expect([paths(), getTopPage()]).toEqual([['index', 'users/user_money'], wallet])
})

test('query values are preserved in URLs, and malformed URLs are parsed as far as possible', () => {
  const type = 'a&b=c%20 ?#+é/中'
  const address = toPageUrl({ path: '/pages/common/agreement', query: { type } })
  openPageUrl(address)
  expect(getTopPage()?.query).toEqual({ type })
  openPageUrl('pages/common/agreement?type=50%&lang=en=us')
  expect(getTopPage()?.query).toEqual({ type: '50%', lang: 'en=us' })
})

test.each([
  ['/pages/goods_details/index?id=1&spread=7', { id: '1', spread: '7' }],
  [
    '/pages/activity/goods_combination_status/index?id=11&combinationId=1&spread=7',
    { id: '11', combinationId: '1', spread: '7' },
  ],
  ['/pages/activity/goods_combination_details/index?id=1&spread=7', { id: '1', spread: '7' }],
  [
    '/pages/activity/goods_bargain_details/index?id=9&startBargainUid=1&storeBargainId=5',
    { id: '9', startBargainUid: '1', storeBargainId: '5' },
  ],
  ['/pages/common/agreement?type=termsOfUse', { type: 'termsOfUse' }],
  [
    '/pages/paypal/callback/index?internalOrderId=4&token=5&status=cancelled',
    { internalOrderId: '4', token: '5', status: 'cancelled' },
  ],
  ['/pages/goods_list/index?cid=1&title=Certified&unheardOf=1', { cid: '1' }],
  ['/pages/users/order_confirm/index?order_type=existing_order&orderId=9', {}],
  ['/pages/travel/chat/index?query=Hello&autoSend=true', {}],
])('the link %s only sets the query values %j', (link, query) => {
  followLink(link)
  expect(getTopPage()?.query).toEqual(query)
})

test('secret values reach the page but are not part of its URL', () => {
  openPage('/pages/users/order_confirm/index', { order_type: 'tour_booking', order_data: 'A48201936' })
  expect(getTopPage()?.query.order_data).toBe('A48201936')
  expect(toPageUrl(getTopPage()!)).toBe('/pages/users/order_confirm/index?order_type=tour_booking')
})

test('`replacePages` replaces pages below the topmost one, and does nothing if they are closed', () => {
  openPage('/pages/order_pay_status/index', { order_id: 1 })
  openPage('/pages/users/order_confirm/index')
  const [former, checkout] = openPages.value.slice(-2)
  openPage('/pages/paypal/callback/index')
  replacePages([former!, checkout!], '/pages/order_pay_status/index', { order_id: 2 })
  expect(openPages.value.slice(-2).map(({ query, path }) => query.order_id ?? path)).toEqual([
    '2',
    '/pages/paypal/callback/index',
  ])
  const before = openPages.value
  replacePages([checkout!], '/pages/order_pay_status/index')
  expect(openPages.value).toEqual(before)
})
