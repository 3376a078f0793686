import type { Json } from './core'

/** The photos of one tour, passed from its detail screen to its album. */
export interface AlbumRecord {
  productCode: string
  productTitle: string
  images: string[]
  /** When the photos were stored. */
  timestamp?: number
}

/** Stored data of one user for tours. */
export interface TravelOfUser {
  /** When the server was last told that the user has viewed a tour or its booking form, by tour id. */
  tour_view_cache: Json<Record<string, number>>
  /**
   * The order's id and number, the amount and the currency of the payment in progress, for the page that shows its
   * result.
   */
  paypal_pending_order_id: string
  paypal_pending_order_number: string
  /** A number without currency, such as "3354.5". */
  paypal_pending_amount: string
  paypal_pending_currency: string
  /** Why the last payment could not be started. */
  paypal_pending_error_msg: string
  [album: `album_${string}`]: Json<AlbumRecord>
}

/** Stored data for tours that stays when another user signs in. */
export interface TravelOfPhone {
  /** When the first page of the tour list was last loaded. */
  last_load_time: number
  /** PayPal's id of a payment, by order, while it is unknown whether PayPal has taken the money. */
  paypal_asked: Record<string, string>
}
