import type { ShopOrder } from '@/api/shopOrder'
import type { TextKey } from '@/locale/english'

export interface Step {
  icon: 'payment' | 'shipment' | 'pickup' | 'receipt' | 'review' | 'completed'
  title: TextKey
  state: 'done' | 'now' | 'later'
}

/** The steps of an order from payment to completion. Orders for pickup have no delivery step. */
export function stepsOf({ paid, status, shippingType }: Pick<ShopOrder, 'paid' | 'status' | 'shippingType'>): Step[] {
  const isSent = shippingType === 1
  const now = paid ? status : -1
  const step = (at: number, icon: Step['icon'], title: TextKey): Step => ({ icon, title, state: at < now ? 'done' : at === now ? 'now' : 'later' })
  return [
    step(-1, 'payment', 'orderDetails.pendingPayment'),
    isSent ? step(0, 'shipment', 'orderDetails.pendingShipment') : step(0, 'pickup', 'orderDetails.pendingVerification'),
    ...(isSent ? [step(1, 'receipt', 'orderDetails.pendingReceipt')] : []),
    step(2, 'review', 'orderDetails.pendingReview'),
    step(3, 'completed', 'orderDetails.completed'),
  ]
}

export type Action = 'cancel' | 'pay' | 'refund' | 'group' | 'logistics' | 'receive' | 'delete' | 'again'

/** The available actions, in display order, for an order that is not being returned. A refund can be requested only once. */
export function actionsOf({ paid, status, refundStatus, type, combinationId, deliveryType }: ShopOrder, pageType = 'normal'): Action[] {
  const includeIf = (action: Action, can: boolean) => (can ? [action] : [])
  return [
    ...(paid ? includeIf('refund', !refundStatus && type !== 1 && pageType === 'normal') : (['cancel', 'pay'] as const)),
    ...includeIf('group', Boolean(combinationId)),
    ...includeIf('logistics', deliveryType === 'express' && status > 0),
    ...includeIf('receive', status === 1),
    ...includeIf('delete', status === 3),
    ...includeIf('again', status === 3 && type !== 1),
  ]
}
