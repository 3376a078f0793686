import type { Position } from '@/platform/position'
import { isCityInChina, type CityWithCountry } from '@/services/place/currentCity'

/** Coordinates as sent by the server: numbers or text, and 0 or missing if unknown. */
type ServerCoordinates = { latitude?: number | string; longitude?: number | string }

/** Returns a valid position, or undefined if a coordinate is 0 or not a number. */
export function parsePosition({ latitude, longitude }: ServerCoordinates): Position | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) }
  return position.latitude && position.longitude ? position : undefined
}

/** Length of one degree of latitude. */
const KM_PER_DEGREE = 111
const MAX_CHECKIN_DISTANCE_KM = 1

/** Whether the user is near enough to check in. Always true if the position of the restaurant is unknown. */
export function isNearRestaurant(user: Position, restaurant: ServerCoordinates) {
  const restaurantPosition = parsePosition(restaurant)
  if (!restaurantPosition) return true
  const distanceInDegrees = Math.hypot(
    restaurantPosition.latitude - user.latitude,
    restaurantPosition.longitude - user.longitude,
  )
  return KM_PER_DEGREE * distanceInDegrees <= MAX_CHECKIN_DISTANCE_KM
}

/**
 * Converts the position of the user to GCJ-02 in China, the coordinate system of Chinese maps. Elsewhere it stays in
 * WGS-84.
 */
export async function getCheckinCoordinates(user: Position, city: CityWithCountry | undefined) {
  const { default: gcoord } = await import('gcoord')
  const [longitude, latitude] = gcoord.transform([user.longitude, user.latitude], gcoord.WGS84, gcoord.GCJ02)
  // the conversion changes only coordinates inside China, so it shows the country if the city does not
  const isConverted = longitude !== user.longitude || latitude !== user.latitude
  const isInChina = (city && isCityInChina(city)) ?? isConverted
  return isInChina
    ? ({ latitude, longitude, coordinateType: 'gcj02' } as const)
    : ({ latitude: user.latitude, longitude: user.longitude, coordinateType: 'wgs84' } as const)
}
