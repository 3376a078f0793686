import { getPlacesNear } from '@/api/address'
import { findStreets, type NearbyStreet } from '@/platform/geocoder'
import type { Position } from '@/platform/position'
import { isNativeApp } from '@/platform/system'
import { extractStreet } from './form'

/** Returns the streets around a position: on phones from the system's geocoder, in a browser from the server. */
export async function findNearbyStreets(position: Position): Promise<NearbyStreet[]> {
  if (!isNativeApp)
    return (await getPlacesNear(position)).data.map(({ address }) => ({ address, street: extractStreet(address) }))
  return findStreets(position).catch((error: unknown) => {
    console.warn('[Address] No streets from the phone:', error)
    return []
  })
}
