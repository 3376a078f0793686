import { getPayPalClientToken, unifiedPaymentOrder, type UnifiedOrderRequest } from '@/api/order'
import { t } from '@/locale/translator'
import { isTimeout } from '@/platform/http'
import { isWebUrl, openExternally } from '@/platform/opener'
import { canPayBy, payByWechat, type PayProvider } from '@/platform/payment'
import { getErrorMessage, NoResponseError, RefusedError, SignInRequiredError, isAborted } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { getPendingCapture, capturePayPalPayment } from './paypal'
import { storePendingPayment, consumePendingPayment } from './pendingPayment'

export interface PaymentRequest extends Partial<Omit<UnifiedOrderRequest, 'amount'>> {
  totalPrice?: number | string
}

interface PaymentIdentifiers {
  transactionId?: string
  orderNumber?: string
}
/** A prepared payment: what the app of the payment service needs, or the page on which to pay. */
export type PaymentOrder =
  | { provider: 'paypal'; orderInfo: PaymentIdentifiers & { /** PayPal's approval page. */ approveUrl?: string } }
  | (PaymentIdentifiers & { provider: 'wxpay'; orderInfo: Record<string, unknown> })
  | (PaymentIdentifiers & { provider: 'alipay'; orderInfo: { qrCode?: string; paymentUrl?: string } })

/** For mistakes in our code. Users see a general message instead of this one. */
const createRequestError = (message: string) => new TypeError(message)

/** Validates a payment request and fills in defaults. */
function validateRequest({
  orderId,
  paymentMethod = '',
  totalPrice,
  currency = '',
  description = '',
  returnUrl = null,
  cancelUrl = null,
  ...rest
}: PaymentRequest) {
  const amount = Number(totalPrice)
  if (!orderId) throw createRequestError('Missing orderId for unified payment')
  if (!paymentMethod) throw createRequestError('Missing paymentMethod')
  if (!(amount > 0 && Number.isFinite(amount))) throw createRequestError('Invalid totalPrice')
  if (!currency) throw createRequestError('Missing currency')
  if (!description) throw createRequestError('Missing description')
  return {
    orderId,
    paymentMethod: paymentMethod.toLowerCase(),
    currency,
    amount,
    description,
    returnUrl,
    cancelUrl,
    ...rest,
  }
}

export const paymentService = {
  /** Creates a payment on the server, without charging the user. */
  async unifiedOrder(request: PaymentRequest, signal?: AbortSignal): Promise<PaymentOrder> {
    try {
      const body = validateRequest(request)
      const { paymentUrl, transactionId, orderNumber, paymentParams, qrCode } = (
        await unifiedPaymentOrder(body, signal)
      ).data
      const identifiers = { transactionId, orderNumber }
      if (body.paymentMethod === 'paypal')
        return { provider: 'paypal', orderInfo: { approveUrl: paymentUrl, ...identifiers } }
      if (body.paymentMethod === 'wechat') return { provider: 'wxpay', orderInfo: paymentParams ?? {}, ...identifiers }
      if (body.paymentMethod === 'alipay')
        return { provider: 'alipay', orderInfo: { qrCode, paymentUrl }, ...identifiers }
      throw createRequestError(`Unsupported payment method: ${body.paymentMethod}`)
    } catch (error) {
      console.error('Unified order creation failed:', error)
      throw error
    }
  },

  getPayPalClientToken: async () => (await getPayPalClientToken({})).data.clientToken,

  /** Captures a payment that the user has approved at PayPal. */
  capturePayPal: capturePayPalPayment,
}

/** The payment types of the app, and the method that `unifiedOrder` expects for each. */
const PAYMENT_METHODS = { paypal: 'paypal', weixin: 'wechat', zhifubao: 'alipay' } as const
export type OrderPayType = keyof typeof PAYMENT_METHODS
/** "yue" pays from the user's balance, which only the shop accepts. */
export type PayType = OrderPayType | 'yue'

/**
 * Throws if the payment service's app cannot be used, which is always so in browsers and for Alipay. `name` is the
 * service's name for the message.
 */
export async function requireApp(provider: PayProvider, name: string) {
  if (!(await canPayBy(provider).catch(() => false))) throw new RefusedError(t('payment.notOnThisPhone', { name }))
}

/**
 * Pays in the WeChat app. Throws errors with a message for users: after a timeout a `NoResponseError`, as the payment
 * may have succeeded.
 */
export const payWithWechat = (order: Record<string, unknown>) =>
  payByWechat(order).catch(error => {
    console.error('[Payment] WeChat:', error)
    throw isTimeout(error)
      ? new NoResponseError(t('payment.noAnswer'), { cause: error })
      : new RefusedError(t('payment.failed'))
  })

export interface PayableOrder {
  orderId: Id
  orderNumber: string
  productName: string
  amount: number
  currency: string
}

/**
 * Pays an order of a tour or service, in the WeChat app or on PayPal's page in the browser. With PayPal, resolves when
 * that page has opened, not when the order is paid. If the user has approved a PayPal payment of this order before,
 * tries to complete that one first.
 */
export async function payOrder(order: PayableOrder, payType: OrderPayType, remark?: string, signal?: AbortSignal) {
  // discard the data of an earlier payment
  consumePendingPayment()
  const approvedPayPalId = payType === 'paypal' && getPendingCapture(order.orderId)
  if (approvedPayPalId) {
    const isPaid = await capturePayPalPayment(order.orderId, approvedPayPalId).then(
      () => true,
      error => {
        // another payment may start only if PayPal has definitely refused this one
        if (!(error instanceof RefusedError)) throw error
        return false
      },
    )
    if (isPaid) return
  }
  if (payType === 'weixin') await requireApp('wxpay', t('payment.wechatPay'))
  if (payType === 'zhifubao') await requireApp('alipay', t('payment.alipay'))

  const { orderId, orderNumber, productName, amount, currency } = order
  const payment = await paymentService
    .unifiedOrder(
      {
        orderId,
        paymentMethod: PAYMENT_METHODS[payType],
        totalPrice: amount,
        currency,
        description: `旅游产品预订: ${productName}`,
        ...(remark && { remark }),
      },
      signal,
    )
    .catch(error => {
      if (!(error instanceof SignInRequiredError) && !isAborted(error))
        storePendingPayment({ error: getErrorMessage(error) })
      throw error
    })
  storePendingPayment({ orderId, orderNumber, amount, currency })
  if (payment.provider === 'wxpay') return payWithWechat(payment.orderInfo)
  const { approveUrl = '' } = payment.provider === 'paypal' ? payment.orderInfo : {}
  if (!isWebUrl(approveUrl) || !(await openExternally(approveUrl))) throw new RefusedError(t('payment.failed'))
}
