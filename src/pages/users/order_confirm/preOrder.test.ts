import { createApp, effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { getAddressDetail, getAddressList } from '@/api/address'
import { loadPreOrderApi, postOrderComputed } from '@/api/preOrder'
import { PAGE } from '@/utils/screen/page'
import { openPage, openPages, replacePage, getTopPage } from '@/utils/screen/pageStack'
import { usePreOrder } from './preOrder'

vi.hoisted(() => vi.stubGlobal('document', { visibilityState: 'visible', addEventListener() {}, createElement: () => ({}) }))
vi.mock('@/api/address', () => ({ getAddressDetail: vi.fn(), getAddressList: vi.fn() }))
vi.mock('@/api/preOrder', () => ({ getCouponsOrderPrice: vi.fn(), loadPreOrderApi: vi.fn(), postOrderComputed: vi.fn() }))

const answer = <T>(data: T) => ({ code: 200, data })
const price = (payFee: number) => ({ payFee, proTotalFee: 60, couponFee: 0, deductionPrice: 0, freightFee: payFee - 60 })

test('the list of addresses leads back to the checkout that is open; what was chosen there stays, at its new price', async () => {
  vi.mocked(getAddressList).mockResolvedValue(answer({ list: [1, 2].map(id => ({ id, realName: 'Amina', phone: '' })) }))
  vi.mocked(loadPreOrderApi).mockResolvedValue(answer({ orderInfoVo: { ...price(65), orderDetailList: [], addressId: 1 } }))
  vi.mocked(postOrderComputed).mockImplementation(async ({ addressId }) => answer(price(addressId === 1 ? 55 : 72)))
  openPage('/pages/users/order_confirm/index', { preOrderNo: 7 })
  const before = openPages.value
  const { checkout, choice, choose, address } = createApp({})
    .provide(PAGE, getTopPage()!)
    .runWithContext(() => effectScope().run(() => usePreOrder('7', ref(false))))!
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(65))
  expect(postOrderComputed).not.toHaveBeenCalled()
  choose({ couponId: 3 })
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(55))

  openPage('/pages/users/user_address_list/index', { preOrderNo: 7 })
  replacePage('/pages/users/order_confirm/index', { is_address: 1, preOrderNo: 7, addressId: 2 })
  expect(openPages.value).toEqual(before)
  await vi.waitFor(() => expect(checkout.data?.price.payFee).toBe(72))
  expect([choice.value, address.value?.id]).toEqual([{ addressId: 2, couponId: 3, useIntegral: false, shippingType: 1 }, 2])

  // an address beyond the first page of the list
  vi.mocked(getAddressDetail).mockImplementation(async id => answer({ id, realName: 'Yusuf', phone: '' }))
  choose({ addressId: 99 })
  await vi.waitFor(() => expect(address.value?.realName).toBe('Yusuf'))
})
