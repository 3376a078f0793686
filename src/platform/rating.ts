import { openExternally } from './opener'
import { getSystemInfo } from './system'

/** Requests the system's rating dialog; the system decides whether to show it. */
async function requestReview() {
  const { InAppReview } = await import('@capacitor-community/in-app-review')
  await InAppReview.requestReview()
}

/** Asks the user to rate the app, in the system's dialog or in the store. */
export const appRating = {
  iosRequestReview: requestReview,
  /** Opens the app's page in the store app that handles "market:". */
  async openAppstore({ androidPkg }: { androidPkg: string }) {
    if (!(await openExternally(`market://details?id=${androidPkg}`, ['market:'])))
      throw new Error('No store on this phone')
  },
  /** Opens the app's page in the store on any phone; on iPhones, the page for writing a review. */
  async openRatingPage({ androidPkg, iosAppId }: { androidPkg: string; iosAppId: string }) {
    const { platform } = getSystemInfo()
    if (platform === 'android') return appRating.openAppstore({ androidPkg })
    const opened =
      platform === 'ios' &&
      (await openExternally(`itms-apps://apps.apple.com/app/id${iosAppId}?action=write-review`, ['itms-apps:']))
    if (!opened) throw new Error('No store on this device')
  },
  review: requestReview,
}

/**
 * Whether the app was installed with TestFlight, where the system shows no rating dialog. Such builds have a receipt
 * with a different name.
 */
export async function isTestFlight() {
  if (getSystemInfo().osName !== 'iOS') return false
  try {
    const { Filesystem, Directory } = await import('@capacitor/filesystem')
    const { files } = await Filesystem.readdir({ path: '../StoreKit', directory: Directory.Library })
    return files.some(({ name }) => name === 'sandboxReceipt')
  } catch (error) {
    console.warn('[reviewPrompt] The receipt cannot be read:', error)
    return false
  }
}
