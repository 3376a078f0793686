import gcoord from 'gcoord'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { showActionSheet, showToast } from '@/utils/screen/dialogs'

const MAP_APP_SCHEMES = ['androidamap:', 'iosamap:', 'baidumap:']

const buildUrl = (address: string, values: Record<string, string | number>) =>
  `${address}?${Object.entries(values)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`

/** Returns links that open the point, by map app. Phones return WGS 84 coordinates; map apps in China need others. */
export function buildMapLinks(latitude: number, longitude: number, name: string, isApple: boolean) {
  const gcj02Position = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
  const [lon, lat] = gcj02Position
  const point = `${lat},${lon}`
  return {
    amap: buildUrl(isApple ? 'iosamap://viewMap' : 'androidamap://viewMap', {
      sourceApplication: 'MyApp',
      poiname: name,
      lat,
      lon,
    }),
    baidu: buildUrl('baidumap://map/marker', {
      location: gcoord.transform(gcj02Position, gcoord.GCJ02, gcoord.BD09).reverse().join(),
      title: name,
      coord_type: 'bd09',
    }),
    google: buildUrl(config.GOOGLE_MAPS, { api: 1, query: point }),
    apple: buildUrl(config.APPLE_MAPS, { ll: point, q: name }),
  }
}

/** Lets the user choose a map app and opens the point in it. Not used by the app, which calls `showOnMap`. */
export async function openMap(latitude: number, longitude: number, name = t('maps.destination')) {
  try {
    const isApple = getSystemInfo().platform === 'ios'
    const links = buildMapLinks(latitude, longitude, name, isApple)
    const availableApps = isApple ? (['apple', 'amap', 'baidu'] as const) : (['amap', 'baidu', 'google'] as const)
    const selectedApp = (await showActionSheet(availableApps.map(value => ({ text: t(`maps.${value}`), value })))) as
      keyof typeof links | undefined
    if (!selectedApp || (await openExternally(links[selectedApp], MAP_APP_SCHEMES))) return
    // the app is not installed: on Android, open Google Maps instead
    if (isApple || !(await openExternally(links.google))) showToast(t('maps.openAppPrompt'))
  } catch (error) {
    console.error('[Maps] Not opened:', error)
  }
}
