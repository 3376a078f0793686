import { registerPlugin } from '@capacitor/core'
import { openOutside } from './opener'
import { systemInfo } from './system'

/** The system's own rating request; it decides by itself whether the user sees it. */
async function requestReview() {
  const { InAppReview } = await import('@capacitor-community/in-app-review')
  await InAppReview.requestReview()
}

export const rating = {
  iosRequestReview: requestReview,
  /** The app's page in the store that the phone answers "market:" with. */
  async openAppstore({ androidPkg }: { androidPkg: string }) {
    if (!(await openOutside(`market://details?id=${androidPkg}`, ['market:']))) throw new Error('No store on this phone')
  },
  review: requestReview,
}

/** Own native part: `appStoreReceiptURL` of the main bundle. */
const bundle = registerPlugin<{ receiptUrl(): Promise<{ value?: string }> }>('MainBundle')

/** A build from TestFlight, where the system shows no rating request. */
export async function isTestFlight() {
  if (systemInfo().osName !== 'iOS') return false
  try {
    return (await bundle.receiptUrl()).value?.includes('sandboxReceipt') ?? false
  } catch (error) {
    console.warn('[reviewPrompt] The receipt cannot be read:', error)
    return false
  }
}
