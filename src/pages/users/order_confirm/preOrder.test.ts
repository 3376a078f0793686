import { createApp, effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { getAddressDetail, getAddressList } from '@/api/address'
import { loadPreOrderApi, postOrderComputed } from '@/api/preOrder'
import { PAGE_KEY } from '@/utils/screen/page'
import { openPage, openPages, replacePage, getTopPage } from '@/utils/screen/pageStack'
import { token } from '@/utils/server/session'
import { usePreOrder } from './preOrder'

vi.hoisted(() =>
  vi.stubGlobal('document', { visibilityState: 'visible', addEventListener() {}, createElement: () => ({}) }),
)
vi.mock('@/api/address', () => ({ getAddressDetail: vi.fn(), getAddressList: vi.fn() }))
vi.mock('@/api/preOrder', () => ({
  getCouponsOrderPrice: vi.fn(),
  loadPreOrderApi: vi.fn(),
  postOrderComputed: vi.fn(),
}))

const createResponse = <T>(data: T) => ({ code: 200, data })
const createPrice = (payFee: number) => ({
  payFee,
  proTotalFee: 60,
  couponFee: 0,
  deductionPrice: 0,
  freightFee: payFee - 60,
})

test('selecting another address returns to the open checkout, keeps its coupon and loads the new price', async () => {
  vi.mocked(getAddressList).mockResolvedValue(
    createResponse({ list: [1, 2].map(id => ({ id, realName: 'Amina', phone: '' })) }),
  )
  vi.mocked(loadPreOrderApi).mockResolvedValue(
    createResponse({ orderInfoVo: { ...createPrice(65), orderDetailList: [], addressId: 1 } }),
  )
  vi.mocked(postOrderComputed).mockImplementation(async ({ addressId }) =>
    createResponse(createPrice(addressId === 1 ? 55 : 72)),
  )
  token.value = 'token'
  openPage('/pages/users/order_confirm/index', { preOrderNo: 7 })
  const pagesBefore = openPages.value
  const { checkout, choice, changeChoice, address } = createApp({})
    .provide(PAGE_KEY, getTopPage()!)
    .runWithContext(() => effectScope().run(() => usePreOrder('7', ref(false))))!
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(65))
  expect(postOrderComputed).not.toHaveBeenCalled()
  changeChoice({ couponId: 3 })
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(55))

  openPage('/pages/users/user_address_list/index', { preOrderNo: 7 })
  replacePage('/pages/users/order_confirm/index', { is_address: 1, preOrderNo: 7, addressId: 2 })
  expect(openPages.value).toEqual(pagesBefore)
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(72))
  expect([choice.value, address.value?.id]).toEqual([
    { addressId: 2, couponId: 3, useIntegral: false, shippingType: 1 },
    2,
  ])

  // an address that is not on the first page of the list is loaded by its id
  vi.mocked(getAddressDetail).mockImplementation(async id => createResponse({ id, realName: 'Yusuf', phone: '' }))
  changeChoice({ addressId: 99 })
  await vi.waitFor(() => expect(address.value?.realName).toBe('Yusuf'))
})
