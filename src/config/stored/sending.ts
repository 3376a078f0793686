/** A request whose outcome is unknown, stored before it is sent. Contains no card or passport data, and no personal data except the sender's id. */
export interface SentNote {
  kind: 'payout' | 'transfer' | 'booking' | 'order'
  /** The sender's user id. */
  uid: string
  /** When it was sent, in milliseconds. */
  at: number
  amount: number
  currency?: string
  /** What it was for, such as the booked tour. Distinguishes requests with the same amount. */
  of?: string
  /** Only for payments: the id of the order or booking that is being paid. */
  made?: string
  /** The server did not respond in time, and may still carry out the request. */
  isSlow?: true
  /** Keys of the rows that the server's list contained before the request, so that a new row can be recognised. */
  before: string[]
}

/** Stored data for sending that stays when another user signs in. */
export interface SendingOfPhone {
  /** Each is deleted once its outcome is known. */
  sent_unanswered: SentNote[]
}
