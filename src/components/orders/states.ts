import type { Order, OrderState } from '@/api/order'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import type { StateTone } from '../StatePill.vue'

/** How an order stands, as every screen shows it. */
const LOOKS: Record<Exclude<OrderState, 'other'>, { tone: StateTone; title: TextKey }> = {
  pending: { tone: 'waiting', title: 'orderDetail.statusPendingPayment' },
  paid: { tone: 'good', title: 'orderDetail.statusPaid' },
  completed: { tone: 'good', title: 'orderDetail.statusCompleted' },
  cancelled: { tone: 'over', title: 'orderDetail.statusCancelled' },
}

export function showState({ state, status }: Pick<Order, 'state' | 'status'>): { tone: StateTone; title: string } {
  if (state === 'other') return { tone: 'waiting', title: status || t('orderDetail.statusUnknown') }
  return { tone: LOOKS[state].tone, title: t(LOOKS[state].title) }
}

const METHODS: [RegExp, TextKey][] = [
  [/paypal/i, 'payment.paypal'],
  [/wechat|wx|weixin/i, 'payment.wechatPay'],
  [/alipay|zhifubao/i, 'payment.alipay'],
  [/^yue$/i, 'orderPayStatus.balancePay'],
  [/^offline$/i, 'orderPayStatus.offlinePay'],
]

/** What an order is paid with, as services name it. */
export function methodName(method: string) {
  const key = METHODS.find(([pattern]) => pattern.test(method))?.[1]
  return key ? t(key) : method
}
