import { openOutside } from './opener'
import { systemInfo } from './system'

export interface MapPoint {
  latitude: number
  longitude: number
  name?: string
  address?: string
}

/** Shows a point on the phone's own map, in a browser on a map page. False when nothing could show it. */
export function openLocation({ latitude, longitude, name = '', address = '' }: MapPoint, webMap: string) {
  const point = `${latitude},${longitude}`
  const label = encodeURIComponent([name, address].filter(Boolean).join(', '))
  const { platform } = systemInfo()
  if (platform === 'android') return openOutside(`geo:${point}?q=${point}(${label})`)
  if (platform === 'ios') return openOutside(`maps://?ll=${point}&q=${label}`)
  return openOutside(`${webMap}?api=1&query=${point}`)
}
