import { isPhone } from './system'

/** Android's back key. In a browser the back button takes its place (see the page stack). */
export async function onBackKey(handle: () => void) {
  if (!isPhone) return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', handle)
}

export async function leaveApp() {
  if (!isPhone) return
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
