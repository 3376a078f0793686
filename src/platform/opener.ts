import { waitForPendingWrites } from './storage'
import { isPhone } from './system'

const WEB = ['http:', 'https:']
/** Schemes of the phone and of other apps that the app hands addresses to. */
const APPS = ['tel:', 'mailto:', 'sms:', 'geo:', 'maps:']

/** Whether an address, perhaps one that the server sent, may be opened outside the app. */
export function canOpen(address: string, schemes: readonly string[] = APPS) {
  try {
    const { protocol } = new URL(address)
    return WEB.includes(protocol) || schemes.includes(protocol)
  } catch {
    return false
  }
}

export const isWebUrl = (address: string) => canOpen(address, [])

/**
 * Opens a web address in the system browser, or another app by its scheme; false when that is not possible.
 * Callers that use further app schemes name them.
 */
export async function openExternally(address: string, schemes: readonly string[] = []) {
  if (!canOpen(address, [...APPS, ...schemes])) {
    console.warn('[Opener] Refused to open', address.slice(0, 80))
    return false
  }
  // the phone may close an app that is in the background
  await waitForPendingWrites()
  if (!isPhone) {
    const opened = window.open(address, '_blank')
    // the page there has no hold on this one
    if (opened) opened.opener = null
    // browsers hold back what comes too late after a tap
    return opened !== null
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  // iPhones take an address only with its blanks and foreign letters encoded
  return (await AppLauncher.openUrl({ url: new URL(address).href })).completed
}

export const callNumber = (number: string) => openExternally(`tel:${number.replace(/[^\d+*#]/g, '')}`)

/** The system's settings of this app; false where there are none to open. */
export async function openAppSettings() {
  if (!isPhone) return false
  const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
  const { status } = await NativeSettings.open({
    optionAndroid: AndroidSettings.ApplicationDetails,
    optionIOS: IOSSettings.App,
  })
  return status
}

/** Whether an app that answers to a scheme is on the phone. */
export async function isAppInstalled(scheme: string) {
  if (!isPhone) return false
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.canOpenUrl({ url: `${scheme}://` })).value
}
