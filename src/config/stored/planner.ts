import type { Json } from './core'

/** The user's token for the AI-travel service. */
export interface TravelAuth {
  token: string
  /** In milliseconds; without it, the token does not expire. */
  expiresAt?: number
  issuedAt?: number
}

/** Travel planner data of one user. */
export interface PlannerOfUser {
  /** Ids of the itineraries saved on this phone, by the hash of their content. */
  saved_trips: Record<string, string | number>
}

/** Travel planner data of the device, independent of the user. */
export interface PlannerOfPhone {
  /** Replaces the configured URL of the AI-travel service. */
  ai_travel_base_url: string
}

/** Travel planner data that is deleted on sign-out. */
export interface PlannerOfSignIn {
  ai_travel: Json<TravelAuth>
  /** The key that older versions of the app used for the same record. */
  AI_TRAVEL_AUTH: Json<TravelAuth>
}
