import { waitForPendingWrites } from './storage'
import { isNativeApp } from './system'

const WEB_SCHEMES = ['http:', 'https:']
/** Allowed URL schemes of the phone and of other apps. */
const APP_SCHEMES = ['tel:', 'mailto:', 'sms:', 'geo:', 'maps:']

/**
 * Whether a URL, possibly from the server, may be opened outside the app: web addresses always, others only if their
 * scheme is in `schemes`.
 */
export function canOpen(address: string, schemes: readonly string[] = APP_SCHEMES) {
  try {
    const { protocol } = new URL(address)
    return WEB_SCHEMES.includes(protocol) || schemes.includes(protocol)
  } catch {
    return false
  }
}

export const isWebUrl = (address: string) => canOpen(address, [])

/**
 * Opens a URL in the system browser, or in another app by its scheme. Resolves with `false` if that is not possible.
 * `schemes` allows additional schemes.
 */
export async function openExternally(address: string, schemes: readonly string[] = []) {
  if (!canOpen(address, [...APP_SCHEMES, ...schemes])) {
    console.warn('[Opener] Refused to open', address.slice(0, 80))
    return false
  }
  // the system may close the app while it is in the background
  await waitForPendingWrites()
  if (!isNativeApp) {
    const opened = window.open(address, '_blank')
    // the opened page must not access this one
    if (opened) opened.opener = null
    // browsers block windows that are opened too long after a tap
    return opened !== null
  }
  const { AppLauncher } = await import('@capacitor/app-launcher')
  // iPhones only accept encoded URLs
  return (await AppLauncher.openUrl({ url: new URL(address).href })).completed
}

/**
 * Removes the 0 in "+44 (0)20 7946 0958", which is only dialled within the country. In Italy, it belongs to the number.
 */
export const removeDomesticZero = (number: string) =>
  /^\D*(00)?39/.test(number) ? number : number.replace(/(\d.*)\(0\)/, '$1')

/** Opens the system's dialler with this number; the user starts the call. */
export const callNumber = (number: string) =>
  openExternally(`tel:${removeDomesticZero(number).replace(/[^\d+*#]/g, '')}`)

/** Opens the system settings of this app. Resolves with `false` if there are none. */
export async function openAppSettings() {
  if (!isNativeApp) return false
  const { NativeSettings, AndroidSettings, IOSSettings } = await import('capacitor-native-settings')
  const { status } = await NativeSettings.open({
    optionAndroid: AndroidSettings.ApplicationDetails,
    optionIOS: IOSSettings.App,
  })
  return status
}

/** Whether an installed app can open a URL or, on Android, handles the action of this name. */
export async function canOpenApp(url: string) {
  if (!isNativeApp) return false
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return (await AppLauncher.canOpenUrl({ url })).value
}

/** Whether an app that handles the scheme is installed. */
export const isAppInstalled = (scheme: string) => canOpenApp(`${scheme}://`)
