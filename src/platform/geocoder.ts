import type { Position } from './position'

/** A street near a position. */
export interface NearbyStreet {
  street: string
  /** The street with its district and town. */
  address: string
}

/**
 * Returns the streets around a position, the nearest first, from the system's geocoder. If the geocoder finds no
 * address at all, rejects with an English message.
 */
export async function findStreets({ latitude, longitude }: Position): Promise<NearbyStreet[]> {
  const { NativeGeocoder } = await import('@capgo/nativegeocoder')
  const { addresses } = await NativeGeocoder.reverseGeocode({ latitude, longitude, useLocale: true, maxResults: 5 })
  const places = addresses.flatMap(({ thoroughfare, subThoroughfare, subLocality, locality }) => {
    const street = [thoroughfare, subThoroughfare].filter(Boolean).join(' ')
    return thoroughfare
      ? [{ street, address: [...new Set([street, subLocality, locality])].filter(Boolean).join(', ') }]
      : []
  })
  return places.filter(({ address }, index) => places.findIndex(other => other.address === address) === index)
}
