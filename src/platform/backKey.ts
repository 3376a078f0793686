import { isNativeApp, getSystemInfo } from './system'

/** Calls `handleBack` when Android's back button is pressed. In browsers, the page stack handles the back button. */
export async function onBackKey(handleBack: () => void) {
  if (!isNativeApp) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', handleBack)
}

/** Leaves the app, which continues in the background; only possible on Android. */
export async function leaveApp() {
  if (getSystemInfo().platform !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.minimizeApp()
}

/** Closes the app; only possible on Android. */
export async function exitApp() {
  if (getSystemInfo().platform !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
