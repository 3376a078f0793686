import type { Json } from './core'

/** The photos of one tour, on their way from its detail to its album. */
export interface AlbumRecord {
  productCode: string
  productTitle: string
  images: string[]
  /** When it was kept. */
  timestamp?: number
}

/** What travel keeps in the phone's storage. */
export interface StoredByTravel {
  /** When the list of tours was last loaded from its beginning. */
  last_load_time: number
  /** By the id of a tour: when a look at it, or its booking form, was last told to the server. */
  tour_view_cache: Json<Record<string, number>>
  [album: `album_${string}`]: Json<AlbumRecord>
}
