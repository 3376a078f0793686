/** What went out without an answer. It names no card, no passport and nobody but its sender. */
export interface SentNote {
  kind: 'payout' | 'transfer' | 'booking' | 'order'
  /** Whose it is. */
  uid: string
  /** The phone's time. */
  at: number
  amount: number
  currency?: string
  /** What tells it from others of its amount: the tour that was booked. */
  of?: string
  /** What the server calls it, where it has arrived and is being paid. */
  made?: string
  /** The rows that the server had before, each by what it is known by: the same twice counts twice. */
  before: string[]
}

/** What stays on the phone until the server has told what became of it, whoever signs in meanwhile. */
export interface SendingOfPhone {
  sent_unanswered: SentNote[]
}
