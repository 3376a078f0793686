import { beforeEach, expect, test, vi } from 'vitest'
import { send } from '@/platform/http'
import { closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { token } from '@/utils/server/session'
import { wechatLogin } from './account'
import { getRestaurantDetail } from './restaurant'
import { getRestaurantReviewList } from './restaurantReview'
import { getTravelProductList } from './travel'
import { action } from './user'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
beforeEach(() => void (token.value = 'a-token'))

const restaurant = { rid: 7, name: {}, address: {} }
const EMPTY_LISTS = { tags: [], sliderImage: [], phoneNumberList: [], businessHourList: [] }
const review = { id: 1, rid: 7, comment: {}, pics: [], hasReply: 1, hasFollowup: false }
const getTours = () => getTravelProductList({ current: 1, size: 10, productType: 'ALL' })

test.each<[string, () => Promise<{ data: unknown }>, object, unknown]>([
  [
    'a restaurant is open or shut, and new, when true or false say so',
    () => getRestaurantDetail(7),
    { data: { ...restaurant, businessStatus: false, isNew: true } },
    { ...restaurant, ...EMPTY_LISTS, businessStatus: false, isNew: true },
  ],
  ['nothing else says so', () => getRestaurantDetail(7), { data: { ...restaurant, businessStatus: 0, isNew: 'true' } }, { ...restaurant, ...EMPTY_LISTS }],
  ['what the question for replies hands back stays as it came', () => getRestaurantReviewList(7, 'all', 1, 20), { data: [review] }, { list: [review], receivedCount: 1 }],
  ['an empty list of tours', getTours, { data: [] }, { list: [], receivedCount: 0 }],
  ['no list of tours is a failure', getTours, { data: null }, undefined],
  ['a sign-in by WeChat that 0 lets in', () => wechatLogin({ code: 'c', loginScene: 'app' }), { code: 0, data: { token: 'new', uid: 7 } }, { token: 'new', uid: 7 }],
])('%s', async (_, call, reply, read) => {
  vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 200, ...reply } })
  expect((await call().catch(() => undefined))?.data).toEqual(read)
})

test.each([false, true])('a rejected token opens the sign-in screen, unless the report is sent in the background: %j', async isBackground => {
  closeAllAndOpen('/pages/index/index')
  vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 410000 } })
  await action({ actionType: 'VIEW', targetType: 'TRAVEL_PRODUCT', targetId: 1 }, { isBackground }).catch(() => {})
  expect(getTopPage()?.path).toBe(isBackground ? '/pages/index/index' : '/pages/users/login/index')
})
