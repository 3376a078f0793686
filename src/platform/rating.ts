import { openExternally } from './opener'
import { getSystemInfo } from './system'

/** The system's own rating request; it decides by itself whether the user sees it. */
async function requestReview() {
  const { InAppReview } = await import('@capacitor-community/in-app-review')
  await InAppReview.requestReview()
}

export const rating = {
  iosRequestReview: requestReview,
  /** The app's page in the store that the phone answers "market:" with. */
  async openAppstore({ androidPkg }: { androidPkg: string }) {
    if (!(await openExternally(`market://details?id=${androidPkg}`, ['market:']))) throw new Error('No store on this phone')
  },
  /** The same on any phone; on an iPhone, where a rating in words is written. */
  async openRatingPage({ androidPkg, iosAppId }: { androidPkg: string; iosAppId: string }) {
    const { platform } = getSystemInfo()
    if (platform === 'android') return rating.openAppstore({ androidPkg })
    const opened = platform === 'ios' && (await openExternally(`itms-apps://apps.apple.com/app/id${iosAppId}?action=write-review`, ['itms-apps:']))
    if (!opened) throw new Error('No store on this device')
  },
  review: requestReview,
}

/** A build from TestFlight, where the system shows no rating request. Its store receipt has a name of its own. */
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
