import type { Position } from '@/platform/position'
import { isCityInChina, type CityWithCountry } from '@/services/place/currentCity'

type Place = { latitude?: number | string; longitude?: number | string }

/** A position that is one: 0 and what is not a number stand for none. */
export function positionOf({ latitude, longitude }: Place): Position | undefined {
  const position = { latitude: Number(latitude), longitude: Number(longitude) }
  return position.latitude && position.longitude ? position : undefined
}

const KM_PER_DEGREE = 111

/** Whoever checks in stands within a kilometre; a restaurant without a position takes everyone. */
export function isNear(user: Position, restaurant: Place) {
  const there = positionOf(restaurant)
  return !there || KM_PER_DEGREE * Math.hypot(there.latitude - user.latitude, there.longitude - user.longitude) <= 1
}

/** China's maps move every point of the country; elsewhere the conversion changes nothing. */
export async function checkinPlace(user: Position, city: CityWithCountry | undefined) {
  const { default: gcoord } = await import('gcoord')
  const [longitude, latitude] = gcoord.transform([user.longitude, user.latitude], gcoord.WGS84, gcoord.GCJ02)
  const isMoved = longitude !== user.longitude || latitude !== user.latitude
  return ((city && isCityInChina(city)) ?? isMoved)
    ? ({ latitude, longitude, coordinateType: 'gcj02' } as const)
    : ({ latitude: user.latitude, longitude: user.longitude, coordinateType: 'wgs84' } as const)
}
