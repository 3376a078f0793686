import { getPlacesNear } from '@/api/address'
import { findStreets, type Place } from '@/platform/geocoder'
import type { Position } from '@/platform/position'
import { isPhone } from '@/platform/system'
import { streetOf } from './form'

/** Streets around a position, to choose from. Phones know them by themselves; the browser build asks its sandbox. */
export async function placesNear(position: Position): Promise<Place[]> {
  if (!isPhone) return (await getPlacesNear(position)).data.map(({ address }) => ({ address, street: streetOf(address) }))
  return findStreets(position).catch((error: unknown) => {
    console.warn('[Address] No streets from the phone:', error)
    return []
  })
}
