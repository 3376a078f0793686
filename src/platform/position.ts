import { isPhone } from './system'

export interface Position {
  latitude: number
  longitude: number
}

/** One position fix (WGS-84); asks for the permission where the system wants that. */
export async function getPosition(options: { timeout: number; precise?: boolean }): Promise<Position> {
  const wanted = { enableHighAccuracy: options.precise ?? false, timeout: options.timeout }
  if (isPhone) {
    const { Geolocation } = await import('@capacitor/geolocation')
    return (await Geolocation.getCurrentPosition(wanted)).coords
  }
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('No position service'))
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve({ latitude: coords.latitude, longitude: coords.longitude }), reject, wanted)
  })
}
