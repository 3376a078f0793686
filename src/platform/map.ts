import { openExternally } from './opener'
import { getSystemInfo } from './system'

export interface MapPoint {
  latitude: number
  longitude: number
  name?: string
  address?: string
}

/**
 * Opens a location in the phone's map app or, in browsers, on the map website `webMap`. Resolves with `false` if that
 * is not possible.
 */
export function openLocation({ latitude, longitude, name = '', address = '' }: MapPoint, webMap: string) {
  const point = `${latitude},${longitude}`
  const label = encodeURIComponent([name, address].filter(Boolean).join(', '))
  const { platform } = getSystemInfo()
  if (platform === 'android') return openExternally(`geo:${point}?q=${point}(${label})`)
  if (platform === 'ios') return openExternally(`maps://?ll=${point}&q=${label}`)
  return openExternally(`${webMap}?api=1&query=${point}`)
}
