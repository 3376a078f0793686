import { HOME } from '@/config/pages'
import { CacheKeys } from '@/config/stored'
import { t } from '@/locale/translator'
import { keepFocusedFieldVisible } from '@/platform/keyboard'
import { getNetworkType, onNetworkRestored } from '@/platform/network'
import { statusBarHeight } from '@/platform/system'
import { useAppStore } from '@/store/app'
import { globalData } from '@/store/globalData'
import { Cache, storage } from '@/utils/storage/cache'
import { getDeviceId } from '@/utils/storage/deviceUtils'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { reloadTab } from '@/utils/screen/pageStack'
import { wait } from '@/utils/screen/wait'
import { handleLinks } from './deepLink'
import { HealthChecker } from './healthChecker'
import { findPosition } from '@/services/place/position'
import { reviewPrompt } from '@/services/rating/reviewPrompt'
import { VersionChecker } from './versionCheck'

/** Resolves when the phone is online. If it was offline before, reloads the Home tab. */
async function waitForNetwork() {
  let wasOffline = false
  for (;;) {
    const type = await getNetworkType().catch(() => undefined)
    if (type && type !== 'none') break
    if (type && !wasOffline) {
      wasOffline = true
      showToast(t('errors.networkUnavailable'))
    }
    await wait(200)
  }
  if (wasOffline) reloadTab(HOME)
}

async function checkHealth() {
  const checker = new HealthChecker()
  globalData.healthChecker = checker
  await checker.check()
}

async function loadUser() {
  const store = useAppStore()
  if (store.isLogin && !Cache.has(CacheKeys.USER_INFO)) await store.USERINFO()
}

/** Tells screens to repeat failed requests, twice: the first ones after reconnecting may fail again. */
async function emitNetworkReady() {
  emitEvent('network-ready')
  await wait(3000)
  emitEvent('network-ready')
}

/**
 * Starts everything that can wait until the first screen is visible. An error in one task is logged and does not affect
 * the others.
 */
export function runStartupTasks() {
  const runStep = async (step: () => unknown) => {
    try {
      await step()
    } catch (error) {
      console.error('[Launch]', error)
    }
  }
  void runStep(getDeviceId)
  void runStep(keepFocusedFieldVisible)
  void runStep(async () => storage.getItem('photoPlace') && (await import('@/utils/form/picture')).restoreLostPhoto())
  const network = runStep(waitForNetwork)
  void runStep(checkHealth)
  void runStep(() => onNetworkRestored(emitNetworkReady))
  void runStep(() => new VersionChecker({ checkInterval: 0 }).checkVersion())
  void runStep(() => findPosition('here'))
  void runStep(() => {
    reviewPrompt.record('launch')
    return reviewPrompt.promptReview()
  })
  void runStep(() => handleLinks(network))
  void runStep(() => (globalData.navHeight = (statusBarHeight() * 750) / innerWidth + 91))
  void runStep(loadUser)
}
