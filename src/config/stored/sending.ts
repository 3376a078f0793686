/**
 * A payout, a transfer or the payment of an order whose outcome is unknown, stored before it is sent. Contains no
 * personal data except the sender's id.
 */
export interface SentNote {
  kind: 'payout' | 'transfer' | 'payment'
  /** The sender's user id. */
  uid: string
  /** When it was sent, in milliseconds. */
  at: number
  amount: number
  currency?: string
  /** Only for payments. */
  orderNo?: string
  /** What the user has agreed to pay nevertheless: other orders, or also this one again. */
  accepted?: 'others' | 'all'
}

/** Stored data for sending that stays when another user signs in. */
export interface SendingOfPhone {
  sent_unanswered: SentNote[]
}
