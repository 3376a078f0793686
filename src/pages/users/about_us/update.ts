import { checkUpdate, type UpdateRecord } from '@/api/version'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { exitApp } from '@/platform/backKey'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { isNewerVersion, APP_STORE_SCHEMES } from '@/services/app/versionCheck'
import { showModal, showToast } from '@/utils/screen/dialogs'

/** The installed version of the app; in a browser, the version of the build. */
export function installedVersion() {
  const { appVersion, appVersionCode } = getSystemInfo()
  return { name: appVersion || config.VERSION, code: Number(appVersionCode) || config.VERSION_CODE }
}

/** The download address for an update. Builds from the web site are updated from there. */
export function updateAddress({ downloadUrl = '', officialWebsiteUrl = '' }: UpdateRecord, platform: string, source: string) {
  if (platform === 'android' && source === 'office_android') return officialWebsiteUrl
  return platform === 'android' || platform === 'ios' ? downloadUrl : ''
}

/** Loads the newest release and whether it is newer than the installed app. */
export async function askForUpdate() {
  const { data } = await checkUpdate()
  if (!data) throw new Error('No release is known')
  return { release: data, isNew: isNewerVersion(data, installedVersion().code) }
}

/** Offers an update. Declining a required one closes the app. */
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
