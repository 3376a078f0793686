import type { CurrentCity } from '@/api/city'
import type { Position } from '@/platform/position'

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

type FoundCity = Partial<CurrentCity> & Record<'country_code' | 'countryName' | 'country' | 'country_name', string | undefined>

/** What the city found for the phone says; nothing when it does not tell. */
export function isCityInChina(city: Partial<FoundCity>): boolean | undefined {
  const code = city.countryCode ?? city.country_code
  if (code) return ['cn', 'chn', '156'].includes(String(code).toLowerCase())
  const name = city.countryName ?? city.country ?? city.country_name
  if (name) return /china|中国|chinese/i.test(name)
  return Number(city.cityId) >= 1 && Number(city.cityId) <= 1000 ? true : undefined
}

/** China's maps move every point of the country; elsewhere the conversion changes nothing. */
export async function checkinPlace(user: Position, city: Partial<FoundCity> | undefined) {
  const { default: gcoord } = await import('gcoord')
  const [longitude, latitude] = gcoord.transform([user.longitude, user.latitude], gcoord.WGS84, gcoord.GCJ02)
  const isMoved = longitude !== user.longitude || latitude !== user.latitude
  return (city && isCityInChina(city)) ?? isMoved
    ? ({ latitude, longitude, coordinateType: 'gcj02' } as const)
    : ({ latitude: user.latitude, longitude: user.longitude, coordinateType: 'wgs84' } as const)
}
