import type { Json } from './core'

/** The user's token for the AI-travel service. */
export interface TravelAuth {
  token: string
  /** When the token expires, in milliseconds. Without this, it never does. */
  expiresAt?: number
  issuedAt?: number
}

/** Server ids of the itineraries that a user saved from this phone, by the hash of their content. */
type SavedTripIds = Record<string, string | number>

/** Stored data for the travel planner that stays when another user signs in. */
export interface PlannerOfPhone {
  /** Overrides the URL of the AI-travel service from the build configuration. */
  ai_travel_base_url: string
  /**
   * By user id: after the next sign-in, the conversations must still open the itineraries that were saved from them.
   */
  [savedTrips: `saved_trips_${string}`]: SavedTripIds
}

/** Stored data for the travel planner that is deleted when the user signs out. */
export interface PlannerOfSignIn {
  ai_travel: Json<TravelAuth>
  /** The same token, stored by older versions of the app. */
  AI_TRAVEL_AUTH: Json<TravelAuth>
}
