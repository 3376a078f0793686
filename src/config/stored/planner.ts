import type { Json } from './core'

/** What the AI-travel service knows the user by. */
export interface TravelAuth {
  token: string
  /** Milliseconds; without it the token does not lapse. */
  expiresAt?: number
  issuedAt?: number
}

/** What the travel planner keeps of its user. */
export interface PlannerOfUser {
  /** The itineraries that were saved on this phone: their ids, by the hash of what was saved. */
  saved_trips: Record<string, string | number>
}

/** What the travel planner keeps, whoever uses the phone. */
export interface PlannerOfPhone {
  /** Takes the place of the built-in address of the AI-travel service. */
  ai_travel_base_url: string
}

/** What the travel planner keeps until the sign-in ends. */
export interface PlannerOfSignIn {
  ai_travel: Json<TravelAuth>
  /** Where older versions of the app kept the same record. */
  AI_TRAVEL_AUTH: Json<TravelAuth>
}
