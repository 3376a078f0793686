import { getAnyOrder, getPayPalClientToken, unifiedPaymentOrder, wechatOrderPay, type shopPayment, type UnifiedOrderRequest } from '@/api/order'
import { createRecharge } from '@/api/wallet'
import { t } from '@/locale/translator'
import { isTimeout } from '@/platform/http'
import { isWebUrl, openExternally } from '@/platform/opener'
import { canPayBy, payByWechat, type PayProvider } from '@/platform/payment'
import { isPhone } from '@/platform/system'
import { useAppStore } from '@/store/app'
import { emitEvent } from '@/utils/screen/events'
import { wait } from '@/utils/screen/wait'
import { getErrorMessage, NoResponseError, RefusedError, SignInRequiredError, isAborted } from '@/utils/server/errors'
import type { Id, Read } from '@/utils/server/read'
import { sendOnce } from '@/utils/server/sendOnce'
import { getPendingCapture, capturePayPalPayment } from './paypal'
import { storePendingPayment, consumePendingPayment } from './pendingPayment'

export interface PaymentRequest extends Partial<Omit<UnifiedOrderRequest, 'amount'>> {
  totalPrice?: number | string
}

interface Named {
  transactionId?: string
  orderNumber?: string
}
export type PaymentOrder =
  | { provider: 'paypal'; orderInfo: Named & { /** Where the payer agrees. */ approveUrl?: string } }
  | (Named & { provider: 'wxpay'; orderInfo: Record<string, unknown> })
  | (Named & { provider: 'alipay'; orderInfo: { qrCode?: string; paymentUrl?: string } })

/** The fault of a caller: its words are for those who write it. */
const missing = (what: string) => new TypeError(what)

/** What a payment has to say of itself before the server is asked. */
function checked({ orderId, paymentMethod = '', totalPrice, currency = '', description = '', returnUrl = null, cancelUrl = null, ...rest }: PaymentRequest) {
  const amount = Number(totalPrice)
  if (!orderId) throw missing('Missing orderId for unified payment')
  if (!paymentMethod) throw missing('Missing paymentMethod')
  if (!(amount > 0 && Number.isFinite(amount))) throw missing('Invalid totalPrice')
  if (!currency) throw missing('Missing currency')
  if (!description) throw missing('Missing description')
  return { orderId, paymentMethod: paymentMethod.toLowerCase(), currency, amount, description, returnUrl, cancelUrl, ...rest }
}

export const paymentService = {
  /** Prepares a payment on the server. Nothing is paid by it. */
  async unifiedOrder(request: PaymentRequest, signal?: AbortSignal): Promise<PaymentOrder> {
    try {
      const body = checked(request)
      const { paymentUrl, transactionId, orderNumber, paymentParams, qrCode } = (await unifiedPaymentOrder(body, signal)).data
      const named = { transactionId, orderNumber }
      if (body.paymentMethod === 'paypal') return { provider: 'paypal', orderInfo: { approveUrl: paymentUrl, ...named } }
      if (body.paymentMethod === 'wechat') return { provider: 'wxpay', orderInfo: paymentParams ?? {}, ...named }
      if (body.paymentMethod === 'alipay') return { provider: 'alipay', orderInfo: { qrCode, paymentUrl }, ...named }
      throw missing(`Unsupported payment method: ${body.paymentMethod}`)
    } catch (failure) {
      console.error('Unified order creation failed:', failure)
      throw failure
    }
  },

  getPayPalClientToken: async () => (await getPayPalClientToken({})).data.clientToken,

  /** Takes the money that the payer has agreed to at PayPal. */
  capturePayPal: capturePayPalPayment,
}

/** What a payer can choose, and what the order service calls it. */
const METHODS = { paypal: 'paypal', weixin: 'wechat', zhifubao: 'alipay' } as const
export type OrderPayType = keyof typeof METHODS
/** "yue" is the user's balance, which pays in the shop. */
export type PayType = OrderPayType | 'yue'

async function refuseWithoutApp(provider: PayProvider, name: string) {
  if (!(await canPayBy(provider).catch(() => false))) throw new RefusedError(t('payment.notOnThisPhone', { name }))
}

/** No reason of WeChat's own is for the payer to read. Where it gave no answer, the server is to be asked. */
const askWechat = (order: Record<string, unknown>) =>
  payByWechat(order).catch(failure => {
    console.error('[Payment] WeChat:', failure)
    throw isTimeout(failure) ? new NoResponseError(t('payment.noAnswer'), { cause: failure }) : new RefusedError(t('payment.failed'))
  })

export interface PayableOrder {
  orderId: Id
  orderNumber: string
  productName: string
  amount: number
  currency: string
}

/**
 * Pays an order: by the app of the chosen service, or on PayPal's page in the browser, where it goes on when this has
 * settled. A failure says why nothing was paid. Whoever leaves meanwhile gives it up with the signal.
 */
export async function payOrder(order: PayableOrder, payType: OrderPayType, remark?: string, signal?: AbortSignal) {
  // what an earlier one left explains nothing of this one
  consumePendingPayment()
  const agreed = payType === 'paypal' && getPendingCapture(order.orderId)
  if (agreed) {
    const isTaken = await capturePayPalPayment(order.orderId, agreed).then(
      () => true,
      failure => {
        // only after a refusal may another payment begin
        if (!(failure instanceof RefusedError)) throw failure
        return false
      },
    )
    if (isTaken) return
  }
  if (payType === 'weixin') await refuseWithoutApp('wxpay', t('payment.wechatPay'))
  if (payType === 'zhifubao') await refuseWithoutApp('alipay', t('payment.alipay'))

  const { orderId, orderNumber, productName, amount, currency } = order
  const prepared = await paymentService
    .unifiedOrder({ orderId, paymentMethod: METHODS[payType], totalPrice: amount, currency, description: `旅游产品预订: ${productName}`, ...(remark && { remark }) }, signal)
    .catch(failure => {
      if (!(failure instanceof SignInRequiredError) && !isAborted(failure)) storePendingPayment({ error: getErrorMessage(failure) })
      throw failure
    })
  storePendingPayment({ orderId, orderNumber, amount, currency })
  if (prepared.provider === 'wxpay') return askWechat(prepared.orderInfo)
  const { approveUrl = '' } = prepared.provider === 'paypal' ? prepared.orderInfo : {}
  if (!isWebUrl(approveUrl) || !(await openExternally(approveUrl))) throw new RefusedError(t('payment.failed'))
}

/** Before there is an order that waits for it. In a browser, WeChat takes the money of the shop later. */
export async function requirePaymentApp(payType: PayType) {
  if (isPhone && payType === 'weixin') await refuseWithoutApp('wxpay', t('payment.wechatPay'))
}

/** Does what the shop's answer to a payment asks for; false when the money is still to come. */
async function handOver({ payType, jsConfig = {} }: Read<typeof shopPayment>) {
  if (payType === 'weixin') await askWechat(jsConfig)
  else if (payType !== 'yue' && payType !== 'weixinh5') throw new RefusedError(t('payment.failed'))
  return payType !== 'weixinh5'
}

/**
 * Pays an order of the shop: "paid" is what this payment did, "found" an order that is paid by now, by whatever; else
 * the money is still to come.
 */
export async function payShopOrder(payment: Parameters<typeof wechatOrderPay>[0]) {
  try {
    return await sendOnce(
      async () => ((await handOver((await wechatOrderPay(payment)).data)) ? ('paid' as const) : ('later' as const)),
      async () => (await getAnyOrder(payment.orderNo)).data.isPaid && ('found' as const),
    )
  } finally {
    emitEvent('orderChanged', payment.orderNo)
    if (payment.payType === 'yue')
      void useAppStore()
        .USERINFO()
        .catch(failure => console.warn('[Payment] The balance is not known:', failure))
  }
}

/** WeChat tells the payer of it first: the shop hears a moment later. Whoever waits for that pays nothing twice. */
export async function waitUntilOrderPaid(orderNo: string) {
  for (let tries = 5; tries > 0; tries--) {
    const order = await getAnyOrder(orderNo).catch(() => undefined)
    if (order?.data.isPaid) return emitEvent('orderChanged', orderNo)
    await wait(1000)
  }
}

/** Puts money into the balance; false when it is still to come. */
export async function recharge(amount: Parameters<typeof createRecharge>[0]) {
  await requirePaymentApp('weixin')
  return handOver((await createRecharge(amount)).data)
}
