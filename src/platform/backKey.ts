import { isPhone, getSystemInfo } from './system'

/** Handles Android's back button. In browsers, the page stack handles the back button. */
export async function onBackKey(handle: () => void) {
  if (!isPhone) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', handle)
}

/** Closes the app; only possible on Android. */
export async function exitApp() {
  if (getSystemInfo().platform !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
