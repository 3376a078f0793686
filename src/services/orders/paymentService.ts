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

interface PaymentIdentifiers {
  transactionId?: string
  orderNumber?: string
}
export type PaymentOrder =
  | { provider: 'paypal'; orderInfo: PaymentIdentifiers & { /** PayPal's approval page. */ approveUrl?: string } }
  | (PaymentIdentifiers & { provider: 'wxpay'; orderInfo: Record<string, unknown> })
  | (PaymentIdentifiers & { provider: 'alipay'; orderInfo: { qrCode?: string; paymentUrl?: string } })

/** A programming error: the message is not shown to users. */
const missing = (what: string) => new TypeError(what)

/** Validates a payment request and fills in defaults. */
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
  /** Creates a payment on the server, without charging the user. */
  async unifiedOrder(request: PaymentRequest, signal?: AbortSignal): Promise<PaymentOrder> {
    try {
      const body = checked(request)
      const { paymentUrl, transactionId, orderNumber, paymentParams, qrCode } = (await unifiedPaymentOrder(body, signal)).data
      const identifiers = { transactionId, orderNumber }
      if (body.paymentMethod === 'paypal') return { provider: 'paypal', orderInfo: { approveUrl: paymentUrl, ...identifiers } }
      if (body.paymentMethod === 'wechat') return { provider: 'wxpay', orderInfo: paymentParams ?? {}, ...identifiers }
      if (body.paymentMethod === 'alipay') return { provider: 'alipay', orderInfo: { qrCode, paymentUrl }, ...identifiers }
      throw missing(`Unsupported payment method: ${body.paymentMethod}`)
    } catch (error) {
      console.error('Unified order creation failed:', error)
      throw error
    }
  },

  getPayPalClientToken: async () => (await getPayPalClientToken({})).data.clientToken,

  /** Captures a payment that the user has approved at PayPal. */
  capturePayPal: capturePayPalPayment,
}

/** Payment types of the app, with their names in the order API. */
const METHODS = { paypal: 'paypal', weixin: 'wechat', zhifubao: 'alipay' } as const
export type OrderPayType = keyof typeof METHODS
/** "yue" is the user's balance, accepted in the shop only. */
export type PayType = OrderPayType | 'yue'

async function requireApp(provider: PayProvider, name: string) {
  if (!(await canPayBy(provider).catch(() => false))) throw new RefusedError(t('payment.notOnThisPhone', { name }))
}

/** Replaces WeChat's technical errors by readable ones. After a timeout the payment may have succeeded, hence `NoResponseError`. */
const payWithWechat = (order: Record<string, unknown>) =>
  payByWechat(order).catch(error => {
    console.error('[Payment] WeChat:', error)
    throw isTimeout(error) ? new NoResponseError(t('payment.noAnswer'), { cause: error }) : new RefusedError(t('payment.failed'))
  })

export interface PayableOrder {
  orderId: Id
  orderNumber: string
  productName: string
  amount: number
  currency: string
}

/**
 * Pays an order in the app of the chosen service, or on PayPal's page in the browser. For PayPal, the promise resolves
 * when that page has opened, not when the order is paid.
 */
export async function payOrder(order: PayableOrder, payType: OrderPayType, remark?: string, signal?: AbortSignal) {
  // discard the data of an earlier payment
  consumePendingPayment()
  const agreed = payType === 'paypal' && getPendingCapture(order.orderId)
  if (agreed) {
    const isCaptured = await capturePayPalPayment(order.orderId, agreed).then(
      () => true,
      error => {
        // another payment may start only if PayPal has definitely refused this one
        if (!(error instanceof RefusedError)) throw error
        return false
      },
    )
    if (isCaptured) return
  }
  if (payType === 'weixin') await requireApp('wxpay', t('payment.wechatPay'))
  if (payType === 'zhifubao') await requireApp('alipay', t('payment.alipay'))

  const { orderId, orderNumber, productName, amount, currency } = order
  const prepared = await paymentService
    .unifiedOrder({ orderId, paymentMethod: METHODS[payType], totalPrice: amount, currency, description: `旅游产品预订: ${productName}`, ...(remark && { remark }) }, signal)
    .catch(error => {
      if (!(error instanceof SignInRequiredError) && !isAborted(error)) storePendingPayment({ error: getErrorMessage(error) })
      throw error
    })
  storePendingPayment({ orderId, orderNumber, amount, currency })
  if (prepared.provider === 'wxpay') return payWithWechat(prepared.orderInfo)
  const { approveUrl = '' } = prepared.provider === 'paypal' ? prepared.orderInfo : {}
  if (!isWebUrl(approveUrl) || !(await openExternally(approveUrl))) throw new RefusedError(t('payment.failed'))
}

/** Throws if the payment app is missing. Call before creating the order. In a browser, WeChat payments need no app. */
export async function requirePaymentApp(payType: PayType) {
  if (isPhone && payType === 'weixin') await requireApp('wxpay', t('payment.wechatPay'))
}

/** Continues a payment as the server's response requires. Returns false if the order is not paid yet. */
async function startPayment({ payType, jsConfig = {} }: Read<typeof shopPayment>) {
  if (payType === 'weixin') await payWithWechat(jsConfig)
  else if (payType !== 'yue' && payType !== 'weixinh5') throw new RefusedError(t('payment.failed'))
  return payType !== 'weixinh5'
}

/**
 * Pays a shop order. Returns "paid" if this payment succeeded, "found" if the response was lost but the order is paid,
 * and "later" if it is not paid yet.
 */
export async function payShopOrder(payment: Parameters<typeof wechatOrderPay>[0]) {
  try {
    return await sendOnce(
      async () => ((await startPayment((await wechatOrderPay(payment)).data)) ? ('paid' as const) : ('later' as const)),
      async () => (await getAnyOrder(payment.orderNo)).data.isPaid && ('found' as const),
    )
  } finally {
    emitEvent('orderChanged', payment.orderNo)
    if (payment.payType === 'yue')
      void useAppStore()
        .USERINFO()
        .catch(error => console.warn('[Payment] The balance is not known:', error))
  }
}

/** WeChat reports a payment to the app before the server receives it. Waiting for the server prevents a second payment. */
export async function waitUntilOrderPaid(orderNo: string) {
  for (let tries = 5; tries > 0; tries--) {
    const order = await getAnyOrder(orderNo).catch(() => undefined)
    if (order?.data.isPaid) return emitEvent('orderChanged', orderNo)
    await wait(1000)
  }
}

/** Adds money to the user's balance. Returns false if it is not paid yet. */
export async function recharge(amount: Parameters<typeof createRecharge>[0]) {
  await requirePaymentApp('weixin')
  return startPayment((await createRecharge(amount)).data)
}
