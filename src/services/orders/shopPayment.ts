import { getAnyOrder, wechatOrderPay, type Order, type shopPaymentSchema } from '@/api/order'
import { createRecharge } from '@/api/wallet'
import { t } from '@/locale/translator'
import { isNativeApp } from '@/platform/system'
import { CHECK_INTERVAL_MS, MAX_PROCESSING_MS, removePaymentNotes, sendWithNote } from '@/services/sending/notes'
import { useAppStore } from '@/store/app'
import { emitEvent } from '@/utils/screen/events'
import { wait } from '@/utils/screen/wait'
import { isAborted, RefusedError, UnconfirmedError } from '@/utils/server/errors'
import type { Infer } from '@/utils/server/read'
import { sendOnce } from '@/utils/server/sendOnce'
import { markAsBackground } from '@/utils/server/serverCall'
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

/**
 * "later": the user pays in another app or browser. "unknown": the response was lost, and the server may still be
 * processing the payment.
 */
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

type ShopPayment = Parameters<typeof wechatOrderPay>[0]

async function payUnlessPaid(
  payment: ShopPayment,
  displayed: DisplayedTotal,
  onOrderLoaded?: (order: Order) => void,
): Promise<ShopPaymentResult> {
  const { orderNo, payType } = payment
  const fetchOrder = async () => (await getAnyOrder(orderNo)).data
  const order = await fetchOrder()
  onOrderLoaded?.(order)
  if (order.isPaid) return 'paidBefore'
  if (order.state === 'cancelled') return 'cancelled'
  const { amount = displayed.total ?? 0 } = order
  const currency = order.currency || displayed.currency
  const total = formatMoney(amount, currency)
  if (amount && displayed.total && total !== formatMoney(displayed.total, displayed.currency))
    throw new RefusedError(t('orderConfirm.totalChanged', { total }))
  if (payType === 'yue') await requireBalance(amount)
  return sendWithNote({ kind: 'order', made: orderNo, amount, currency, before: [] }, () =>
    sendOnce(
      async () => ((await startPayment((await wechatOrderPay(payment)).data)) ? ('paid' as const) : ('later' as const)),
      async () => (await fetchOrder()).isPaid && ('paidBefore' as const),
    ),
  ).catch(error => {
    if (!(error instanceof UnconfirmedError)) throw error
    void waitUntilOrderPaid(orderNo, { timeout: MAX_PROCESSING_MS, interval: CHECK_INTERVAL_MS })
    return 'unknown'
  })
}

/** The payments in progress, by order number. */
const runningPayments = new Map<string, Promise<ShopPaymentResult>>()

/**
 * Pays a shop order, unless it is paid already. If it is being paid from another screen, returns the result of that
 * payment, and pays only if it was refused. Throws if the server refuses, or if the order costs something else than
 * displayed.
 */
export async function payShopOrder(
  payment: ShopPayment,
  displayed: DisplayedTotal,
  onOrderLoaded?: (order: Order) => void,
): Promise<ShopPaymentResult> {
  const { orderNo } = payment
  for (let running = runningPayments.get(orderNo); running; running = runningPayments.get(orderNo)) {
    const result = await running.catch(error => {
      if (isAborted(error)) throw error
    })
    if (result) return result === 'paid' ? 'paidBefore' : result
  }
  const paying = payUnlessPaid(payment, displayed, onOrderLoaded)
  runningPayments.set(orderNo, paying)
  try {
    const result = await paying
    // the user learns now that the order is paid or cancelled, so earlier attempts with an unknown outcome do not
    // matter any more
    if (result !== 'unknown' && result !== 'later') removePaymentNotes(orderNo)
    return result
  } finally {
    runningPayments.delete(orderNo)
    emitEvent('orderChanged', orderNo)
    if (payment.payType === 'yue')
      void useAppStore()
        .USERINFO()
        .catch(error => console.warn('[Payment] The balance is not known:', error))
  }
}

/**
 * Waits until the server knows that an order is paid, then emits `orderChanged`, so that screens do not offer the order
 * for payment again.
 */
export async function waitUntilOrderPaid(orderNo: string, { timeout = 5000, interval = 1000 } = {}) {
  for (const until = performance.now() + timeout; performance.now() < until; await wait(interval)) {
    const order = await getAnyOrder(orderNo, markAsBackground()).catch(() => undefined)
    if (order?.data.isPaid) return emitEvent('orderChanged', orderNo)
  }
}

/** Adds money to the user's balance. Returns false if it is not paid yet. */
export async function recharge(amount: Parameters<typeof createRecharge>[0]) {
  await requirePaymentApp('weixin')
  return startPayment((await createRecharge(amount)).data)
}
