import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { openLocation, type MapPoint } from '@/platform/map'
import { showToast } from '@/utils/screen/dialogs'

/** Opens a place in the phone's map app, or shows a toast if there is none. */
export async function showOnMap(point: MapPoint) {
  const isOpened = await openLocation(point, config.GOOGLE_MAPS).catch(() => false)
  if (!isOpened) showToast(t('maps.openAppPrompt'))
}
