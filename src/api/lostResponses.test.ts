import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox'
import { config } from '@/config/app'
import { failureText } from '@/utils/server/failure'
import { token, userId } from '@/utils/server/session'
import { postBargainHelp, postBargainStart } from './bargain'
import { postCartAdd } from './cart'
import { getCoupons, setCouponReceive } from './coupon'
import { applyKol } from './kol'
import { saveBuyerCompany, savePersonalBuyer, saveSupplierCompany } from './merchant'
import { cancelTourBooking } from './order'
import { setSignIntegral } from './points'
import { deleteProduct } from './scanner'
import { getOrderDetail, orderCancel, orderComment, orderDel, orderRefundVerify, orderTake } from './shopOrder'
import { deamonSupplyPublish, publishProduct } from './trade'

// pauses between two searches take no time
vi.mock('@/utils/screen/wait', () => ({ wait: async (duration: number) => void vi.advanceTimersByTime(duration) }))

let sandbox: Sandbox
beforeAll(() => void vi.useFakeTimers({ toFake: ['performance'] }))
afterAll(() => void vi.useRealTimers())
beforeEach(async () => {
  sandbox = await new Sandbox().start()
  Object.assign(config, { HTTP_REQUEST_URL: sandbox.url })
  token.value = sandbox.world.signIn(1)
  userId.value = 1
  return () => sandbox.stop()
})

const order = async (orderNo: string) => (await getOrderDetail(orderNo)).data

const offered = { description: 'Soft', unit: 'kg', certTypes: [], patentTypes: [], customization: '' }

/** Each call, and how to send it. Some have to load first what they are about. */
const FOUND: Record<string, () => Promise<() => Promise<unknown>>> = {
  'cart/save': async () => () => postCartAdd({ productId: 1, cartNum: 2, isNew: false, productAttrUnique: 1005 }),
  'bargain/start': async () => () => postBargainStart(9),
  'bargain/help': async () => {
    const { storeBargainUserId } = (await postBargainStart(9))!
    return () => postBargainHelp({ bargainId: 9, bargainUserId: storeBargainUserId, bargainUserUid: 1 })
  },
  'coupon/receive': async () => {
    const [coupon] = (await getCoupons({ page: 1, limit: 20, type: 1 })).data.list
    return () => setCouponReceive(coupon!)
  },
  'user/sign/integral': async () => setSignIntegral,
  'orders/tour-booking/70009/cancel': async () => () => cancelTourBooking(70009, 'Rain'),
  'order/cancel': async () => {
    const unpaid = await order('TS2026121001')
    return () => orderCancel(unpaid)
  },
  'order/del': async () => {
    const completed = await order('TS2026121014')
    return () => orderDel(completed)
  },
  'order/take': async () => {
    const sent = await order('TS2026121005')
    return () => orderTake(sent)
  },
  'order/comment': async () => () =>
    orderComment({ comment: 'Lasts all day', productScore: 5, serviceScore: 4, pics: '', productId: 8, orderNo: 'TS2026121007', unique: 8001, sku: 'Oud,6 ml' }),
  'order/refund': async () => () => orderRefundVerify({ text: 'Too late', refund_reason_wap_explain: '', refund_reason_wap_img: '', uni: 'TS2026121908' }),
  'trade-leads/publish': async () => () => deamonSupplyPublish({ ...offered, productName: 'Dates', quantity: 500, expiryDate: '2099-01-31', images: [], region: '', aggred: true }),
  'trade/product/publish': async () => () =>
    publishProduct({
      ...offered,
      ...{ name: 'Olive soap', minOrder: 12, cateId: 40102, countryCode: 'JO', mainImage: '/pictures/sent/0', sliderImages: [], detailImages: [], productVideo: '' },
      ...{ currencyCode: '', priceType: 'negotiable', minPrice: '', maxPrice: '' },
    }),
  'merchant/buyer/certification': async () => () => saveBuyerCompany({ companyName: 'Meadow', brn: '20240101' }),
  'merchant/supplier/certification': async () => () => saveSupplierCompany({ companyName: 'Meadow', brn: '20240101' }),
  'merchant/personal/certification': async () => () =>
    savePersonalBuyer({ realName: 'Ali', idCard: '35202', phone: '03001234567', idCardFront: '/pictures/sent/0', idCardBack: '/pictures/sent/1' }),
  'kol/apply': async () => () => applyKol({ contact: 'amina@tesmira.example', introduction: '', type: 'TRADE_SUPPLY', platforms: [] }),
  'product/scan/delete': async () => () => deleteProduct('scan-gummies'),
}

test.each(Object.keys(FOUND))('%s is not sent twice: whether it has arrived is found out, by the next attempt if the network was away', async path => {
  const send = await FOUND[path]!()
  sandbox.when(path, { gateway: true, delay: 50, times: 1 })
  const first = send().then(() => 'done', failureText)
  await vi.waitFor(() => expect(sandbox.asked(path)).toHaveLength(1))
  sandbox.when('*', { drop: true })
  expect(await first).toMatch('may have arrived')
  sandbox.calm('*')
  await send()
  expect(sandbox.asked(path)).toHaveLength(1)
})
