import { checkUpdate, type UpdateRecord } from '@/api/version'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { exitApp } from '@/platform/backKey'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { isNewerVersion, APP_STORE_SCHEMES } from '@/services/app/versionCheck'
import { showModal, showToast } from '@/utils/screen/dialogs'

/** The app as it is installed; a browser knows only what was built. */
export function installedVersion() {
  const { appVersion, appVersionCode } = getSystemInfo()
  return { name: appVersion || config.VERSION, code: Number(appVersionCode) || config.VERSION_CODE }
}

/** Where an update is to be had: builds from the web site are renewed there. */
export function updateAddress({ downloadUrl = '', officialWebsiteUrl = '' }: UpdateRecord, platform: string, source: string) {
  if (platform === 'android' && source === 'office_android') return officialWebsiteUrl
  return platform === 'android' || platform === 'ios' ? downloadUrl : ''
}

/** The newest release, and whether it is newer than the app. */
export async function askForUpdate() {
  const { data } = await checkUpdate()
  if (!data) throw new Error('No release is known')
  return { release: data, isNew: isNewerVersion(data, installedVersion().code) }
}

/** An update that has to be made is made, or the app is left. */
export async function offerUpdate(release: UpdateRecord) {
  const agreed = await showModal({
    title: t('aboutUs.newVersionTitle'),
    content: release.updateDescription || t('update.defaultDescription'),
    confirmText: t('aboutUs.updateNow'),
    cancelText: t('aboutUs.updateLater'),
    showCancel: !release.forceUpdate,
  })
  if (!agreed) return release.forceUpdate ? exitApp() : undefined
  const address = updateAddress(release, getSystemInfo().platform, config.SOURCE)
  if (address && !(await openExternally(address, APP_STORE_SCHEMES))) showToast(t('errors.default'))
}
