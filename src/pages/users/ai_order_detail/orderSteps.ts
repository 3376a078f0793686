import type { Order } from '@/api/order'
import type { TextKey } from '@/locale/english'

interface OrderStep {
  title: TextKey
  time?: string
  state: 'done' | 'now' | 'waits' | 'later'
}

/** Returns the steps of an order for its timeline: those completed, the current one and the next. */
export function getOrderSteps({
  state,
  isPaid,
  createdAt,
  paidAt,
  updatedAt,
}: Pick<Order, 'state' | 'isPaid' | 'createdAt' | 'paidAt' | 'updatedAt'>) {
  const steps: OrderStep[] = []
  if (createdAt)
    steps.push({
      title: 'orderDetail.statusPendingPayment',
      time: createdAt,
      state: state === 'pending' ? 'waits' : 'done',
    })
  if (isPaid)
    steps.push({ title: 'orderDetail.statusPaid', time: paidAt || updatedAt, state: state === 'paid' ? 'now' : 'done' })
  else if (state === 'pending') steps.push({ title: 'orderDetail.statusPaid', state: 'later' })
  if (state === 'paid') steps.push({ title: 'orderDetail.statusCompleted', state: 'later' })
  if (state === 'completed') steps.push({ title: 'orderDetail.statusCompleted', time: updatedAt, state: 'now' })
  if (state === 'cancelled') steps.push({ title: 'orderDetail.statusCancelled', time: updatedAt, state: 'now' })
  return steps
}
