/**
 * A request whose outcome is unknown, stored before it is sent. Contains no card or passport data, and no personal data
 * except the sender's id.
 */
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
  /** Only for payments: the number of the order that is being paid. */
  made?: string
  /** A hash of the form's input, to recognise whether the user has entered something else since. */
  input?: number
  /**
   * Keys of the entries in the server's list that belong to other requests: those from before this one, and those of
   * later ones.
   */
  before: string[]
  /** How many of the entries that this request may have created belong to others, nobody knows which. */
  others?: number
}

/** Stored data for sending that stays when another user signs in. */
export interface SendingOfPhone {
  /** Each is deleted once the user knows its outcome. */
  sent_unanswered: SentNote[]
}
