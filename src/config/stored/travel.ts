import type { Json } from './core'

/** The photos of one tour, on their way from its detail to its album. */
export interface AlbumRecord {
  productCode: string
  productTitle: string
  images: string[]
  /** When it was kept. */
  timestamp?: number
}

/** What travel keeps of its user. */
export interface TravelOfUser {
  /** By the id of a tour: when a look at it, or its booking form, was last told to the server. */
  tour_view_cache: Json<Record<string, number>>
  /** The payment that is under way, for the screen that tells its outcome. */
  paypal_pending_order_id: string
  paypal_pending_order_number: string
  /** "3354.5" */
  paypal_pending_amount: string
  paypal_pending_currency: string
  /** Why the last payment could not be started. */
  paypal_pending_error_msg: string
  [album: `album_${string}`]: Json<AlbumRecord>
}

/** What travel keeps, whoever uses the phone. */
export interface TravelOfPhone {
  /** When the list of tours was last loaded from its beginning. */
  last_load_time: number
  /** By order, PayPal's id of the payment whose money was asked for: it may have been taken, whoever signs in meanwhile. */
  paypal_asked: Record<string, string>
}
