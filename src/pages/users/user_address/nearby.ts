import { getPlacesNear } from '@/api/address'
import { findStreets, type Place } from '@/platform/geocoder'
import type { Position } from '@/platform/position'
import { isPhone } from '@/platform/system'
import { streetOf } from './form'

/** Returns streets near a position, from the phone's own geocoder; in a browser, from the server. */
export async function placesNear(position: Position): Promise<Place[]> {
  if (!isPhone) return (await getPlacesNear(position)).data.map(({ address }) => ({ address, street: streetOf(address) }))
  return findStreets(position).catch((error: unknown) => {
    console.warn('[Address] No streets from the phone:', error)
    return []
  })
}
