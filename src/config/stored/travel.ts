import type { Json } from './core'

/** The photos of one tour, passed from its detail screen to its album. */
export interface AlbumRecord {
  productCode: string
  productTitle: string
  images: string[]
  /** When it was stored. */
  timestamp?: number
}

/** Travel data of one user. */
export interface TravelOfUser {
  /** When a view of a tour or of its booking form was last reported to the server, by tour id. */
  tour_view_cache: Json<Record<string, number>>
  /** The payment in progress, for the screen that shows its result. */
  paypal_pending_order_id: string
  paypal_pending_order_number: string
  /** "3354.5" */
  paypal_pending_amount: string
  paypal_pending_currency: string
  /** Why the last payment could not be started. */
  paypal_pending_error_msg: string
  [album: `album_${string}`]: Json<AlbumRecord>
}

/** Travel data of the device, independent of the user. */
export interface TravelOfPhone {
  /** When the first page of the tour list was last loaded. */
  last_load_time: number
  /** PayPal's payment id by order, for payments whose capture was requested. Kept when the user changes, because the money may have been taken. */
  paypal_asked: Record<string, string>
}
