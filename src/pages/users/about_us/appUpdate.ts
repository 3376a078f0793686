import { checkUpdate, type AppRelease } from '@/api/version'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { exitApp } from '@/platform/backKey'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { isNewerVersion, APP_STORE_SCHEMES } from '@/services/app/versionCheck'
import { showModal, showToast } from '@/utils/screen/dialogs'

/** Returns the version of the installed app or, in a browser, of the build. */
export function getInstalledVersion() {
  const { appVersion, appVersionCode } = getSystemInfo()
  return { versionName: appVersion || config.VERSION, versionCode: Number(appVersionCode) || config.VERSION_CODE }
}

/**
 * Returns the URL where the user can get an update. Android apps that were downloaded from the web site are updated
 * there, not in a store.
 */
export function getUpdateUrl(
  { downloadUrl = '', officialWebsiteUrl = '' }: AppRelease,
  platform: string,
  source: string,
) {
  if (platform === 'android' && source === 'office_android') return officialWebsiteUrl
  return platform === 'android' || platform === 'ios' ? downloadUrl : ''
}

/** Loads the latest release, and compares it with the installed version. */
export async function loadLatestRelease() {
  const { data } = await checkUpdate()
  if (!data) throw new Error('No release is known')
  return { release: data, isNew: isNewerVersion(data, getInstalledVersion().versionCode) }
}

/** Asks the user to install an update. If the update is mandatory, declining it closes the app. */
export async function askToUpdate(release: AppRelease) {
  const isConfirmed = await showModal({
    title: t('aboutUs.newVersionTitle'),
    content: release.updateDescription || t('update.defaultDescription'),
    confirmText: t('aboutUs.updateNow'),
    cancelText: t('aboutUs.updateLater'),
    showCancel: !release.forceUpdate,
  })
  if (!isConfirmed) return release.forceUpdate ? exitApp() : undefined
  const url = getUpdateUrl(release, getSystemInfo().platform, config.SOURCE)
  if (url && !(await openExternally(url, APP_STORE_SCHEMES))) showToast(t('errors.default'))
}
