import { getAnyOrder, wechatOrderPay, type Order, type shopPaymentSchema } from '@/api/order'
import { createRecharge } from '@/api/wallet'
import { t } from '@/locale/translator'
import { isNativeApp } from '@/platform/system'
import { endPayment, sendMoney } from '@/services/sending/sendMoney'
import { useAppStore } from '@/store/app'
import { abortIfLeft } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { NoResponseError, RefusedError, UnconfirmedError } from '@/utils/server/errors'
import type { Infer } from '@/utils/server/read'
import { formatMoney } from '@/utils/text/money'
import { payWithWechat, requireApp, type PayType } from './paymentService'

/**
 * Throws if the user wants to pay by WeChat and its app is not installed. Call before the payment starts. Browsers need
 * no app.
 */
export async function requirePaymentApp(payType: PayType) {
  if (isNativeApp && payType === 'weixin') await requireApp('wxpay', t('payment.wechatPay'))
}

/**
 * Continues a payment after the server has accepted it, for example in the WeChat app. Returns false if the payment is
 * not complete yet.
 */
async function startPayment({ payType, jsConfig = {} }: Infer<typeof shopPaymentSchema>) {
  if (payType === 'weixin') await payWithWechat(jsConfig)
  else if (payType !== 'yue' && payType !== 'weixinh5') throw new RefusedError(t('payment.failed'))
  return payType !== 'weixinh5'
}

/** The amount that the user has seen before paying. */
export interface DisplayedTotal {
  total?: number
  currency?: string
}

/** "later": the user pays in another app or browser. "unknown": the server may still be processing the payment. */
export type ShopPaymentResult = 'paid' | 'paidBefore' | 'cancelled' | 'later' | 'unknown'

/** The user can choose another way to pay. */
export class BalanceTooLowError extends RefusedError {}

/**
 * Throws if the user's balance is too low, which is only certain after it has been loaded: it may have changed on
 * another phone.
 */
export async function requireBalance(amount: number) {
  const store = useAppStore()
  const isTooLow = () => (store.userInfo.nowMoney ?? 0) < amount
  if (!isTooLow()) return
  await store.USERINFO()
  if (isTooLow()) throw new BalanceTooLowError(t('payment.insufficientBalance'))
}

/**
 * Pays a shop order, unless it is paid already. Throws if the server refuses, or if the order costs something else than
 * displayed. Returns undefined if the user declines because of an earlier payment, or if `isWanted` returns false: it
 * gets the loaded order before that is paid.
 */
export async function payShopOrder(
  payment: Parameters<typeof wechatOrderPay>[0],
  displayed: DisplayedTotal,
  isWanted: (order: Order) => boolean = () => true,
): Promise<ShopPaymentResult | undefined> {
  const { orderNo, payType } = payment
  try {
    const { data: order } = await getAnyOrder(orderNo)
    const isStillWanted = isWanted(order)
    if (order.isPaid) {
      endPayment(orderNo)
      return 'paidBefore'
    }
    if (!isStillWanted) return undefined
    if (order.state === 'cancelled') return 'cancelled'
    const { amount = displayed.total ?? 0 } = order
    const currency = order.currency || displayed.currency
    const total = formatMoney(amount, currency)
    if (amount && displayed.total !== undefined && total !== formatMoney(displayed.total, displayed.currency))
      throw new RefusedError(t('orderConfirm.totalChanged', { total }))
    // the user may leave while the balance is being loaded
    if (payType === 'yue')
      await requireBalance(amount).catch(error => {
        if (isWanted(order)) throw error
      })
    if (!isWanted(order)) return undefined
    return await sendMoney({ kind: 'payment', orderNo, amount, currency }, async () => {
      const { data } = await wechatOrderPay(payment)
      // WeChat must not open over what the user looks at now
      if (data.payType === 'weixin' && !isWanted(order)) return undefined
      if (!(await startPayment(data))) return 'later'
      // only the order itself proves that the shop knows of a payment in WeChat
      if (payType === 'weixin') throw new NoResponseError()
      return 'paid'
    })
  } catch (error) {
    if (error instanceof UnconfirmedError) return 'unknown'
    throw error
  } finally {
    emitEvent('orderChanged', orderNo)
    if (payType === 'yue')
      void useAppStore()
        .USERINFO()
        .catch(error => console.warn('[Payment] The balance is not known:', error))
  }
}

/** Adds money to the user's balance. Returns false if it is not paid yet. Aborts if the user leaves before WeChat opens. */
export async function recharge(amount: Parameters<typeof createRecharge>[0]) {
  await requirePaymentApp('weixin')
  const request = createRecharge(amount)
  // in a browser, WeChat does not open, so nothing can cover another page
  const { data } = await (isNativeApp ? abortIfLeft(request) : request)
  return startPayment(data)
}
