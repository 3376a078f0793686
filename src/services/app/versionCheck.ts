import { checkUpdate, type AppRelease } from '@/api/version'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import type { TextKey } from '@/locale/english'
import { exitApp } from '@/platform/backKey'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { wait } from '@/utils/screen/wait'

const DAY_MS = 86_400_000
/** URL schemes that open the app stores. */
export const APP_STORE_SCHEMES = ['market:', 'itms-apps:', 'itms-appss:']

interface Options {
  /** Minimum time between two checks in milliseconds, unless a check is forced. */
  checkInterval: number
  /** Message key of the dialog's title if the user must install the update. */
  forceUpdateTitleKey: TextKey
}

export const isNewerVersion = ({ latestVersionCode }: AppRelease, installed: number = config.VERSION_CODE) =>
  Number(latestVersionCode) > installed

/** Checks for a newer version of the app and offers to install it. */
export class VersionChecker {
  private readonly options: Options

  constructor(options: Partial<Options> = {}) {
    this.options = { checkInterval: DAY_MS, forceUpdateTitleKey: 'aboutUs.newVersionTitle', ...options }
  }

  async checkVersion(force = false) {
    // a negative age means that the phone's clock was wrong
    const age = Date.now() - (storage.getItem('lastVersionCheck') || 0)
    if (!force && age >= 0 && age < this.options.checkInterval) return
    try {
      const response = await checkUpdate()
      if (!response.data) return console.log('res:', JSON.stringify(response))
      if (isNewerVersion(response.data)) void this.offerUpdate(response.data)
      storage.setItem('lastVersionCheck', Date.now())
    } catch (error) {
      console.error('[VersionCheck] Failed:', error)
    }
  }

  private async offerUpdate({ forceUpdate, updateDescription, downloadUrl = '' }: AppRelease) {
    await wait(forceUpdate ? 500 : 1000)
    const confirmed = await showModal({
      title: t(forceUpdate ? this.options.forceUpdateTitleKey : 'aboutUs.newVersionTitle'),
      content: updateDescription || t('update.defaultDescription'),
      confirmText: t('aboutUs.updateNow'),
      cancelText: t('aboutUs.updateLater'),
      showCancel: !forceUpdate,
    })
    if (confirmed || forceUpdate) await startUpdate(downloadUrl)
  }
}

async function startUpdate(address: string) {
  const { platform } = getSystemInfo()
  if (platform !== 'android' && platform !== 'ios') return
  if (!(await openExternally(address, APP_STORE_SCHEMES).catch(() => false))) return showToast(t('errors.default'))
  // Android installs the update only when the app is closed
  if (platform === 'android') setTimeout(exitApp, 3000)
}
