import gcoord from 'gcoord'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { showActionSheet, showToast } from '@/utils/screen/dialogs'

const SCHEMES = ['androidamap:', 'iosamap:', 'baidumap:']

const link = (address: string, values: Record<string, string | number>) =>
  `${address}?${Object.entries(values)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')}`

/** Builds a link for each map app. Converts the WGS-84 point to the coordinate system that the app uses. */
export function buildMapLinks(latitude: number, longitude: number, name: string, isApple: boolean) {
  const gcj02Position = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
  const [lon, lat] = gcj02Position
  const point = `${lat},${lon}`
  return {
    amap: link(isApple ? 'iosamap://viewMap' : 'androidamap://viewMap', { sourceApplication: 'MyApp', poiname: name, lat, lon }),
    baidu: link('baidumap://map/marker', { location: gcoord.transform(gcj02Position, gcoord.GCJ02, gcoord.BD09).reverse().join(), title: name, coord_type: 'bd09' }),
    google: link(config.GOOGLE_MAPS, { api: 1, query: point }),
    apple: link(config.APPLE_MAPS, { ll: point, q: name }),
  }
}

/** Lets the user choose a map app and shows the point there. Never throws. */
export async function openMap(latitude: number, longitude: number, name = t('maps.destination')) {
  try {
    const isApple = getSystemInfo().platform === 'ios'
    const links = buildMapLinks(latitude, longitude, name, isApple)
    const offered = isApple ? (['apple', 'amap', 'baidu'] as const) : (['amap', 'baidu', 'google'] as const)
    const chosen = (await showActionSheet(offered.map(value => ({ text: t(`maps.${value}`), value })))) as keyof typeof links | undefined
    if (!chosen || (await openExternally(links[chosen], SCHEMES))) return
    // the app is not installed: try the web map
    if (isApple || !(await openExternally(links.google))) showToast(t('maps.openAppPrompt'))
  } catch (error) {
    console.error('[Maps] Not opened:', error)
  }
}
