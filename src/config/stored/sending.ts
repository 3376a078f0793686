/** A request whose response was lost. Contains no card or passport data, and no personal data except the sender's id. */
export interface SentNote {
  kind: 'payout' | 'transfer' | 'booking' | 'order'
  /** The sender's user id. */
  uid: string
  /** When it was sent, by the phone's clock. */
  at: number
  amount: number
  currency?: string
  /** Distinguishes requests with the same amount: the booked tour. */
  of?: string
  /** The server's id, if the request has arrived and is being paid. */
  made?: string
  /** Identifiers of the rows that existed on the server before the request; may contain duplicates. */
  before: string[]
}

/** Kept until the server has confirmed the result, even if the user changes. */
export interface SendingOfPhone {
  sent_unanswered: SentNote[]
}
