import type { ShopOrder } from '@/api/shopOrder'
import type { TextKey } from '@/locale/english'
import { isPaymentProcessing } from '@/services/sending/sendMoney'

export interface OrderStep {
  icon: 'payment' | 'shipment' | 'pickup' | 'receipt' | 'review' | 'completed'
  title: TextKey
  state: 'done' | 'current' | 'later'
}

/**
 * Returns the steps of an order from payment to completion. Orders for pickup have one step for the pickup instead of
 * shipment and receipt.
 */
export function getOrderSteps({
  orderId,
  paid,
  status,
  shippingType,
}: Pick<ShopOrder, 'orderId' | 'paid' | 'status' | 'shippingType'>): OrderStep[] {
  const isDelivered = shippingType === 1
  const currentStatus = paid ? status : -1
  const createStep = (stepStatus: number, icon: OrderStep['icon'], title: TextKey): OrderStep => ({
    icon,
    title,
    state: stepStatus < currentStatus ? 'done' : stepStatus === currentStatus ? 'current' : 'later',
  })
  return [
    createStep(-1, 'payment', isPaymentProcessing(orderId) ? 'payment.processing' : 'orderDetails.pendingPayment'),
    isDelivered
      ? createStep(0, 'shipment', 'orderDetails.pendingShipment')
      : createStep(0, 'pickup', 'orderDetails.pendingVerification'),
    ...(isDelivered ? [createStep(1, 'receipt', 'orderDetails.pendingReceipt')] : []),
    createStep(2, 'review', 'orderDetails.pendingReview'),
    createStep(3, 'completed', 'orderDetails.completed'),
  ]
}

export type OrderAction = 'cancel' | 'pay' | 'refund' | 'group' | 'logistics' | 'receive' | 'delete' | 'again'

/**
 * Returns the available actions in display order, for an order that is not being returned. A refund can be requested
 * only once.
 */
export function getOrderActions(
  { paid, status, refundStatus, type, combinationId, deliveryType }: ShopOrder,
  pageType = 'normal',
): OrderAction[] {
  const includeIf = (action: OrderAction, isAvailable: boolean) => (isAvailable ? [action] : [])
  return [
    ...(paid
      ? includeIf('refund', !refundStatus && type !== 1 && pageType === 'normal')
      : (['cancel', 'pay'] as const)),
    ...includeIf('group', Boolean(combinationId)),
    ...includeIf('logistics', deliveryType === 'express' && status > 0),
    ...includeIf('receive', status === 1),
    ...includeIf('delete', status === 3),
    ...includeIf('again', status === 3 && type !== 1),
  ]
}
