import { isPhone, getSystemInfo } from './system'

/** Android's back key. In a browser the back button takes its place (see the page stack). */
export async function onBackKey(handle: () => void) {
  if (!isPhone) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', handle)
}

/** Only Android lets an app end itself. */
export async function exitApp() {
  if (getSystemInfo().platform !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
