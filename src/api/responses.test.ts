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
    'businessStatus and isNew of a restaurant are read if they are booleans',
    () => getRestaurantDetail(7),
    { data: { ...restaurant, businessStatus: false, isNew: true } },
    { ...restaurant, ...EMPTY_LISTS, businessStatus: false, isNew: true },
  ],
  [
    'businessStatus and isNew of a restaurant are ignored if they are not booleans',
    () => getRestaurantDetail(7),
    { data: { ...restaurant, businessStatus: 0, isNew: 'true' } },
    { ...restaurant, ...EMPTY_LISTS },
  ],
  [
    'hasReply and hasFollowup of a review are not converted',
    () => getRestaurantReviewList(7, 'all', 1, 20),
    { data: [review] },
    { list: [review], receivedCount: 1 },
  ],
  ['an empty list of tours is accepted', getTours, { data: [] }, { list: [], receivedCount: 0 }],
  ['a response without a list of tours is an error', getTours, { data: null }, undefined],
  [
    'a WeChat sign-in with the code 0 succeeds',
    () => wechatLogin({ code: 'c', loginScene: 'app' }),
    { code: 0, data: { token: 'new', uid: 7 } },
    { token: 'new', uid: 7 },
  ],
])('%s', async (_, call, response, expected) => {
  vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 200, ...response } })
  expect((await call().catch(() => undefined))?.data).toEqual(expected)
})

test.each([false, true])(
  'a rejected token opens the sign-in screen, except for background requests (isBackground: %j)',
  async isBackground => {
    closeAllAndOpen('/pages/index/index')
    vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 410000 } })
    await action({ actionType: 'VIEW', targetType: 'TRAVEL_PRODUCT', targetId: 1 }, { isBackground }).catch(() => {})
    expect(getTopPage()?.path).toBe(isBackground ? '/pages/index/index' : '/pages/users/login/index')
  },
)
