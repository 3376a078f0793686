import { ref } from 'vue'
import { vi } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox'
import { sampleTours } from '../../sandbox/tours'
import { createPreOrder, loadPreOrderApi } from '@/api/preOrder'
import type { TravelProductDetail } from '@/api/travel'
import { useShopOrder } from '@/pages/users/order_confirm/shopOrder'
import { useBooking } from '@/pages/travels/travel_product_detail/bookingSubmission'
import { usePayout } from '@/pages/users/user_cash/payout'
import { useTransfer } from '@/pages/users/user_payment/transfer'
import { useSubmit } from '@/utils/form/submit'
import { openScreen } from './openScreen'

// The screens from which money is moved, without their templates, in front of a sandbox without a network in between.

const sandbox = new Sandbox()
export const { world } = sandbox

/** The requests that the sandbox is answering. They take no time on the simulated clock. */
let runningRequests = 0
export async function askSandbox(url: string, options?: RequestInit) {
  runningRequests++
  try {
    return await sandbox.fetch(url, options)
  } finally {
    runningRequests--
  }
}

/** Waits until nothing more happens without the clock going on. */
export async function settle() {
  do await new Promise(setImmediate)
  while (runningRequests)
}

/** Lets time pass on the simulated clock. */
export async function pass(ms: number) {
  let isOver = false
  setTimeout(() => (isOver = true), ms)
  await settle()
  while (!isOver) {
    vi.advanceTimersToNextTimer()
    await settle()
  }
}

/** What the user can do on a screen with a form. */
interface FormActions {
  enter: (amount: number) => unknown
  submit: () => Promise<boolean | undefined>
}
export type FormScreen = ReturnType<typeof openScreen<FormActions>>

const { id, price, currency } = sampleTours[2]!
const tour = { id, price, currency, title: 'Tour' } as TravelProductDetail
export const TOUR_PRICE = price

/** Payouts to WeChat are sent with a picture. `upload` returns its URL. */
export const payoutPicture = { upload: async () => '' }

export const formScreens = {
  payout: (): FormScreen =>
    openScreen('/pages/users/user_cash/index', () => {
      const { form, submit, busy, paymentCodes } = usePayout()
      const { weixin } = paymentCodes
      weixin.sendAll = async () => weixin.restore([await payoutPicture.upload()])
      return {
        enter(amount) {
          if (busy.value) return
          form.way = amount === 15 ? 'bank' : 'weixin'
          const account = { name: 'Amina', money: String(amount) }
          Object.assign(form, { bank: { ...account, cardum: '6222', bankName: 'Bank Islam' }, weixin: account })
        },
        submit,
      }
    }),
  transfer: (): FormScreen =>
    openScreen('/pages/users/user_payment/index', () => {
      const amount = ref('')
      const { transfer } = useTransfer(amount, () => Boolean(amount.value), ref('USD'))
      return {
        enter: value => (amount.value = String(value)),
        submit: transfer,
      }
    }),
  booking: (): FormScreen =>
    openScreen('/pages/travels/travel_product_detail/index', () => {
      const { form, book } = useBooking(() => tour)
      const adults = [{ firstName: 'Amina', lastName: 'Rahman', passportId: 'A1' }]
      return {
        enter: () => Object.assign(form, { date: '2099-01-01', phone: '1', adults, children: [], isAgreed: true }),
        submit: book,
      }
    }),
}

export type Checkout = Awaited<ReturnType<typeof openCheckout>>

/** Opens the checkout of a product, for one of two variants with the same price. */
export async function openCheckout(payType: string, isSecondVariant: boolean) {
  const variantId = world.goods[1]!.variants[isSecondVariant ? 2 : 0]!.id
  const { preOrderNo } = (await createPreOrder('buyNow', [{ productId: 2, attrValueId: variantId, productNum: 1 }]))
    .data
  const { proTotalFee: total, currency, orderDetailList: lines } = (await loadPreOrderApi(preOrderNo)).data.orderInfoVo
  const order = {
    preOrderNo,
    payType,
    payChannel: 'weixinh5',
    mark: '',
    realName: 'Amina',
    phone: '1',
    storeId: 1,
    addressId: 0,
    couponId: 0,
    useIntegral: false,
    shippingType: 2 as const,
  }
  const screen = openScreen('/pages/users/order_confirm/index', () => {
    const { placeAndPayOrder } = useShopOrder()
    return useSubmit(() => placeAndPayOrder(order, { payType }, { lines, total, currency }))
  })
  return { ...screen, variantId }
}
