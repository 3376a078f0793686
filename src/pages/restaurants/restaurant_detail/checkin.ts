import type { Position } from '@/platform/position'
import { isCityInChina, type CityWithCountry } from '@/services/place/currentCity'

type Place = { latitude?: number | string; longitude?: number | string }

/** Returns a valid position, or undefined if a coordinate is 0 or not a number. */
export function positionOf({ latitude, longitude }: Place): Position | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) }
  return position.latitude && position.longitude ? position : undefined
}

const KM_PER_DEGREE = 111

/** Whether the user is within one kilometre. Always true for restaurants without a position. */
export function isNear(user: Position, restaurant: Place) {
  const restaurantPosition = positionOf(restaurant)
  return !restaurantPosition || KM_PER_DEGREE * Math.hypot(restaurantPosition.latitude - user.latitude, restaurantPosition.longitude - user.longitude) <= 1
}

/** Returns GCJ-02 coordinates in China, where maps use this offset, and WGS-84 elsewhere. */
export async function checkinPlace(user: Position, city: CityWithCountry | undefined) {
  const { default: gcoord } = await import('gcoord')
  const [longitude, latitude] = gcoord.transform([user.longitude, user.latitude], gcoord.WGS84, gcoord.GCJ02)
  const isMoved = longitude !== user.longitude || latitude !== user.latitude
  return ((city && isCityInChina(city)) ?? isMoved)
    ? ({ latitude, longitude, coordinateType: 'gcj02' } as const)
    : ({ latitude: user.latitude, longitude: user.longitude, coordinateType: 'wgs84' } as const)
}
