/** A sent request whose outcome is unknown. Contains no card or passport data, and no personal data except the sender's id. */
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
  /** The id on the server, if the request has arrived and is being paid. */
  made?: string
  /** Keys of the rows that the server's list contained before the request, so that a new row can be recognised. */
  before: string[]
}

/** Stays when another user signs in, until the outcome of all requests is known. */
export interface SendingOfPhone {
  sent_unanswered: SentNote[]
}
